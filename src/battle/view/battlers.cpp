/*
 * Decides which battlers appear in the scene, in which order they overlap and where they stand on
 * the screen. `BtlChrObjDraw` first assigns drawing layers by depth, then goes through all
 * battlers. It removes the models of hidden ones; for the others it stores the screen position and
 * requests the figure and its shadow. The stored `btl_chr_down_*` and `btl_chr_cen_*` values are
 * in pixels, and other views such as the HP bars build on them.
 */
#include "battle/view/battlers.h"

#include <algorithm>
#include <vector>

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/model_tweens.h"
#include "data/tables/battle_backgrounds.h"
#include "render/layers.h"
#include "render/model_layers.h"
#include "render/models.h"
#include "runtime/camera.h"
#include "runtime/renderer.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kBandCount = 6, kLayersPerBand = 6, kMaxDepthLayer = kBandCount * kLayersPerBand;

// The last `btl_ply_kara_num` places below `btl_ply_max` aren't members. `is_visible` hides those
// at 0 HP, but keeps members who have fallen.
bool is_member(const GameLib& app, int idx) { return idx < app.btl_ply_max - app.btl_ply_kara_num; }

bool is_visible(const GameLib& app, int idx) {
    if (idx < app.btl_ply_max) return app.btl_chr_hp[idx] > 0 || is_member(app, idx);
    if (is_instant_win(app)) return false;
    // A defeated enemy stays visible for as long as its fading flag is set.
    return app.btl_chr_hp[idx] > 0 || app.btl_chr_flg[idx] & battler_flag::fading_out;
}

// Does nothing if the slot has no model. The sort group is added on first use and then reused.
void set_draw_order(GameLib& app, int slot, int layer, int order) {
    rt::Object* object = model_object(app, slot);
    if (!object) return;
    auto* group = object->get<rt::SortGroup>();
    if (!group) group = &object->add<rt::SortGroup>();
    group->sort_layer = layer;
    group->sort_order = order;
}

/// Assigns each battler a drawing layer according to its depth. The layers of each depth band start
/// at a fixed number, so that a battler usually keeps its layer when battlers in other bands move.
void ObjectSortingLayerCtrl(GameLib& app) {
    struct BattlerDepth {
        int idx;
        float z;
    };
    std::vector<BattlerDepth> battlers;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
        if (model && is_visible(app, idx)) battlers.push_back({idx, model->position().z});
    }
    // The area breaks ties, because `sort` isn't stable and battlers at equal depth could
    // otherwise swap layers.
    std::ranges::sort(battlers, [&](const BattlerDepth& a, const BattlerDepth& b) {
        if (a.z != b.z) return a.z < b.z;
        return app.btl_chr_area[a.idx] < app.btl_chr_area[b.idx];
    });
    int layer = 0;
    for (const BattlerDepth& battler : battlers) {
        // Two battlers in band 0 and one in band 2 get layers 1, 2 and 13. If a band overflows,
        // the next one continues after it instead of reusing a layer. Only at the limit of 36 do
        // battlers share one.
        const int first = ObjectSortingLayerLineIdxGet(battler.z) * kLayersPerBand + 1;
        layer = std::min(std::max(layer + 1, first), kMaxDepthLayer);
        // Figure and shadow share a layer, so no battler on another layer comes between them.
        set_draw_order(app, BtlChrObjIdxGet(app, battler.idx), layer, draw_order::figure);
        set_draw_order(app, BtlChrObjIdxGetKage(app, battler.idx), layer, draw_order::shadow);
    }
}

/// Returns the position of a battler's feet on the screen, as fractions of the screen's width and
/// height. The position of the model isn't sufficient, because the feet of large battlers are
/// closer to the camera. A battler without a model gets a fixed position.
Vec2 screen_fraction(const GameLib& app, int idx, const rt::Camera& camera) {
    const int slot = BtlChrObjIdxGet(app, idx);
    if (const rt::Object* feet = ObjBoneTransGet(app, slot, "shadow")) {
        return Vec2(camera.to_viewport(feet->world_position()));
    }
    if (const rt::Object* model = model_object(app, slot)) {
        return Vec2(camera.to_viewport(model->position()));
    }
    // Viewport heights count upwards, so 1 is the top edge.
    constexpr Vec2 kTopLeft{0, 1};
    const bool is_enemy = idx >= app.btl_ply_max;
    // A smaller area number would give a negative index into the table.
    if (is_enemy && app.btl_chr_area[idx] < kFirstEnemyArea) return kTopLeft;
    const Point2 position =
        GDAT::cpos_tbl[is_enemy ? app.btl_chr_area[idx] - kFirstEnemyArea : idx];
    return {position.x, position.y};
}

void hide_battler(GameLib& app, int idx) {
    g3d_del_req(app, BtlChrObjIdxGet(app, idx));
    g3d_del_req(app, BtlChrObjIdxGetKage(app, idx));
}

void btl_chr_2d_pos_set(GameLib& app, int idx) {
    const rt::Object* layer = layer_camera(app, app.sys->cam_layer);
    // Without a camera, the previous screen position stays in place.
    if (!layer) return;
    const Vec2 fraction = screen_fraction(app, idx, *layer->get<rt::Camera>());
    const float x = fraction.x * static_cast<float>(app.sys->screen_width);
    // Turns the height around, as pixels count downwards: a fraction of 0.25 on a screen 720 high
    // gives 540. For a battler 100 high, the centre is then at 490.
    const float y = (1 - fraction.y) * static_cast<float>(app.sys->screen_height);
    app.btl_chr_down_x[idx] = app.btl_chr_cen_x[idx] = static_cast<std::int16_t>(x);
    app.btl_chr_down_y[idx] = static_cast<std::int16_t>(y);
    app.btl_chr_cen_y[idx] =
        static_cast<std::int16_t>(app.btl_chr_down_y[idx] - app.btl_chr_height[idx] / 2);
}

}  // namespace

int ObjectSortingLayerLineIdxGet(float z) {
    // With a first line at 0 and a width of 10, a depth of 25 falls into band 2. Depths beyond
    // either end go to the nearest band, 0 or 5.
    const float first = GDAT::sortingLineData[0], width = GDAT::sortingLineData[1];
    return std::clamp(static_cast<int>((z - first) / width), 0, kBandCount - 1);
}

void BtlChrObjDraw(GameLib& app) {
    ObjectSortingLayerCtrl(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (!is_visible(app, idx)) {
            hide_battler(app, idx);
            continue;
        }
        btl_chr_2d_pos_set(app, idx);
        g3d_req(app, BtlChrObjIdxGet(app, idx));
        // A merged battler keeps its figure and screen position, but its shadow isn't requested.
        if (!(app.btl_chr_flg[idx] & battler_flag::merged))
            g3d_req(app, BtlChrObjIdxGetKage(app, idx));
    }
    draw_short_time_objects(app);
}

}  // namespace seirinki
