#include "battle/view/dropped_items.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/positions.h"
#include "data/engine/battle.h"
#include "party/items.h"
#include "render/layers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "runtime/camera.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFlightFrames = 30;    ///< for which an item flies
constexpr int kIntervalFrames = 15;  ///< between the flights of two items

/// A dropped item. Its timer counts the frames for which it has been on the ground. While it flies,
/// the timer is negative and counts up to 0.
struct DroppedItem {
    GameLib& app;
    std::size_t entry;

    int area() const { return app.getItemEfeArea[entry][0]; }
    int& timer() const { return app.getItemEfeArea[entry][1]; }
    bool is_flying() const { return timer() < 0; }
    /// Returns how much of its way to the party the item has covered, from 0 to 1.
    float flight_progress() const {
        return std::clamp(1 + static_cast<float>(timer()) / kFlightFrames, 0.0f, 1.0f);
    }
    void start_flight(int wait) const { timer() = -kFlightFrames - wait; }
    /// Lets time pass. Removes the item when it reaches the party or, if `vanishes` is set, when it
    /// has been on the ground for a while.
    void advance(bool vanishes) const {
        constexpr int kVisibleFrames = 66;
        const bool was_flying = is_flying();
        timer() += battle_speed(app);
        const bool has_arrived = was_flying && !is_flying();
        const bool has_vanished = !was_flying && vanishes && timer() > kVisibleFrames;
        if (has_arrived || has_vanished) app.isGetItemEfeLoad[entry] = false;
    }
};

/// Whether an item has to fly to the party, because a living enemy stands in its place or the
/// battle is won.
bool should_fly_to_party(const GameLib& app, BattleArea area) {
    const int enemy = BtlEmyAreaIdxGet(app, area);
    const bool is_area_occupied = enemy >= 0 && app.btl_chr_hp[enemy] > 0;
    return is_area_occupied || app.btl_pha == battle_phase::victory;
}

Vec2 drop_position(const GameLib& app, const rt::Camera& camera, BattleArea area,
                   std::size_t index) {
    const gameSystem& sys = *app.sys;
    const auto offset_count = static_cast<std::size_t>(SYSDAT::dropPosOfs.size());
    const Point2 offset = SYSDAT::dropPosOfs[static_cast<int>(index % offset_count)];
    const Vec3 at = BtlEmyPositionDataGet(app, kNoBattler, area, enemy_size::single) +
                    Vec3(offset.x, 0, offset.y);
    const Vec2 viewport_position(camera.to_viewport(at));
    return {viewport_position.x * static_cast<float>(sys.screen_width) -
                static_cast<float>(sys.screen_ofx),
            (1 - viewport_position.y) * static_cast<float>(sys.screen_height) -
                static_cast<float>(sys.screen_ofy)};
}

/// Returns the position on the screen that items fly to, which is the first party member.
Vec2 collection_point(const GameLib& app) {
    return {static_cast<float>(app.btl_chr_cen_x[0] - app.sys->screen_ofx),
            static_cast<float>(app.btl_chr_cen_y[0] - app.sys->screen_ofy)};
}

/// Whether an enemy stands in front of a point on the ground.
bool is_behind_enemy(const GameLib& app, const Vec2& ground) {
    constexpr float kHalfWidth = 0.4f, kFeetMargin = 10;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const Vec2 feet{app.btl_chr_down_x[idx] - app.sys->screen_ofx,
                        app.btl_chr_down_y[idx] - app.sys->screen_ofy};
        if (app.btl_chr_hp[idx] > 0 && ground.y < feet.y - kFeetMargin &&
            ground.y > feet.y - app.btl_chr_height[idx] &&
            std::abs(ground.x - feet.x) < kHalfWidth * app.btl_chr_width[idx])
            return true;
    }
    return false;
}

/// Draws the shadow of an item. Without a shadow, the item would seem to float in the air.
void draw_shadow(GameLib& app, const Vec2& ground, float size) {
    constexpr int kCorners = 12;
    constexpr float kCornerAngle = 6.2832f / kCorners, kFlattening = 0.3f;
    constexpr bool kIsAdditive = false;
    const Colour centre_colour{0.05f, 0.06f, 0.15f, 0.9f},
        rim_colour{centre_colour.r, centre_colour.g, centre_colour.b, 0};
    const auto corner = [&](int i) {
        const float angle = kCornerAngle * static_cast<float>(i);
        return ground + Vec2(std::cos(angle), std::sin(angle) * kFlattening) * size;
    };
    for (int i = 0; i < kCorners; i += 2) {
        fill_quad(app, {ground, corner(i), corner(i + 1), corner(i + 2)},
                  {centre_colour, rim_colour, rim_colour, rim_colour}, kIsAdditive);
    }
}

void draw_dropped_item(const DroppedItem& item, const Vec2& ground) {
    constexpr float kSize = 68, kZoom = 0.6f, kHopHeight = 46, kArcHeight = 90, kHopFrames = 22;
    constexpr float kPi = 3.14f, kShrinkage = 0.5f, kShadowSize = 1.4f;
    GameLib& app = item.app;
    const auto frames_on_ground = static_cast<float>(item.timer());  // negative while it flies
    Vec2 at = ground;
    float zoom = kZoom;
    if (item.is_flying()) {
        const float progress = item.flight_progress();
        at = ground + (collection_point(app) - ground) * (progress * progress);
        at.y -= kArcHeight * std::sin(progress * kPi);
        zoom *= 1 - kShrinkage * progress;
    } else if (frames_on_ground < kHopFrames) {
        at.y -= kHopHeight * std::sin(frames_on_ground / kHopFrames * kPi);
    }
    const float half = kSize * zoom / 2;
    if (!item.is_flying()) draw_shadow(app, ground, half * kShadowSize);
    draw_ptn_sub2(app, get_item_icon(app.getItem[item.entry]), at.x - half, at.y - 2 * half,
                  {.zoom = Vec2(zoom * 100)});
}

/// Makes the items fly to the party that can't stay on the ground, one after the other.
void start_flights(GameLib& app) {
    int wait = 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const DroppedItem item{app, i};
        if (!app.isGetItemEfeLoad[i] || item.is_flying() || !should_fly_to_party(app, item.area()))
            continue;
        item.start_flight(wait);
        wait += kIntervalFrames;
    }
}

}  // namespace

void animate_dropped_items(GameLib& app, int layer) {
    const rt::Object* scene = layer_camera(app, layer);
    if (!scene) return;
    const bool items_vanish = get(app, saved::option_drops_vanish);
    if (!items_vanish) start_flights(app);
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const DroppedItem item{app, i};
        if (!app.isGetItemEfeLoad[i]) continue;
        const Vec2 ground = drop_position(app, *scene->get<rt::Camera>(), item.area(), i);
        if (item.is_flying() || !is_behind_enemy(app, ground)) draw_dropped_item(item, ground);
        item.advance(items_vanish);
    }
}

}  // namespace seirinki
