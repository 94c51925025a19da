#include "battle/view/dropped.h"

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
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFlight = 30, kBetween = 15;  ///< frames that an item flies, and frames between items

/// A dropped item. `frames` counts how long it has been on the ground. If negative, it counts how
/// long the item will continue to fly.
struct Dropped {
    GameLib& app;
    std::size_t entry;

    int area() const { return app.getItemEfeArea[entry][0]; }
    int& frames() const { return app.getItemEfeArea[entry][1]; }
    bool flies() const { return frames() < 0; }
    void take_away() const { app.isGetItemEfeLoad[entry] = false; }
};

/// Whether an item has to fly to the party, because a living enemy stands in its place or the
/// battle is won.
bool is_picked_up(const GameLib& app, AreaNo area) {
    const int enemy = BtlEmyAreaIdxGet(app, area);
    const bool taken = enemy >= 0 && app.btl_chr_hp[enemy] > 0;
    return taken || app.btl_pha == battle_phase::won;
}

Vec2 on_screen(const GameLib& app, const rt::Camera& camera, AreaNo area, std::size_t place) {
    const gameSystem& sys = *app.sys;
    const Place2 aside = SYSDAT::dropPosOfs[static_cast<int>(place % 3)];
    const Vec3 at = BtlEmyPositionDataGet(app, -1, area, 0) + Vec3(aside.x, 0, aside.y);
    const Vec2 part(camera.to_viewport(at));
    return {
        part.x * static_cast<float>(sys.screen_width) - static_cast<float>(sys.screen_ofx),
        (1 - part.y) * static_cast<float>(sys.screen_height) - static_cast<float>(sys.screen_ofy)};
}

/// Returns the position on the screen that items fly to, which is the first party member.
Vec2 hands(const GameLib& app) {
    return {static_cast<float>(app.btl_chr_cen_x[0] - app.sys->screen_ofx),
            static_cast<float>(app.btl_chr_cen_y[0] - app.sys->screen_ofy)};
}

/// Whether an enemy stands in front of a point on the ground.
bool is_hidden(const GameLib& app, const Vec2& ground) {
    constexpr float kBody = 0.4f, kFeet = 10;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const Vec2 feet{app.btl_chr_down_x[idx] - app.sys->screen_ofx,
                        app.btl_chr_down_y[idx] - app.sys->screen_ofy};
        if (app.btl_chr_hp[idx] > 0 && ground.y < feet.y - kFeet &&
            ground.y > feet.y - app.btl_chr_height[idx] &&
            std::abs(ground.x - feet.x) < kBody * app.btl_chr_width[idx])
            return true;
    }
    return false;
}

/// Draws the shadow of an item. Without a shadow, the item would seem to float in the air.
void draw_shadow(GameLib& app, const Vec2& ground, float size) {
    constexpr int kCorners = 12;
    constexpr float kTurn = 6.2832f / kCorners, kFlat = 0.3f;
    const Colour dark{0.05f, 0.06f, 0.15f, 0.9f}, rim{dark.r, dark.g, dark.b, 0};
    const auto corner = [&](int i) {
        const float angle = kTurn * static_cast<float>(i);
        return ground + Vec2(std::cos(angle), std::sin(angle) * kFlat) * size;
    };
    for (int i = 0; i < kCorners; i += 2) {
        fill_quad(app, {ground, corner(i), corner(i + 1), corner(i + 2)}, {dark, rim, rim, rim},
                  false);
    }
}

void draw_dropped(const Dropped& thing, const Vec2& ground) {
    constexpr float kSize = 68, kZoom = 0.6f, kHop = 46, kArc = 90, kLanded = 22;
    GameLib& app = thing.app;
    const auto frames = static_cast<float>(thing.frames());
    Vec2 at = ground;
    float zoom = kZoom;
    if (thing.flies()) {
        const float way = std::clamp(1 + frames / kFlight, 0.0f, 1.0f);
        at = ground + (hands(app) - ground) * (way * way);
        at.y -= kArc * std::sin(way * 3.14f);
        zoom *= 1 - 0.5f * way;
    } else if (frames < kLanded) {
        at.y -= kHop * std::sin(frames / kLanded * 3.14f);
    }
    const float half = kSize * zoom / 2;
    if (!thing.flies()) draw_shadow(app, ground, half * 1.4f);
    draw_ptn_sub2(app, get_item_icon(app.getItem[thing.entry]), at.x - half, at.y - 2 * half,
                  {.zoom = Vec2(zoom * 100)});
}

}  // namespace

void draw_dropped(GameLib& app, int layer) {
    constexpr int kVanishes = 66;
    const rt::Object* scene = layer_camera(app, layer);
    if (!scene) return;
    const bool vanishes = get(app, place::option_drops_vanish);
    int wait = 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.get_item_cnt); ++i) {
        const Dropped thing{app, i};
        if (!app.isGetItemEfeLoad[i]) continue;
        if (!vanishes && !thing.flies() && is_picked_up(app, thing.area())) {
            thing.frames() = -kFlight - wait;
            wait += kBetween;
        }
        const Vec2 ground = on_screen(app, *scene->get<rt::Camera>(), thing.area(), i);
        if (thing.flies() || !is_hidden(app, ground)) draw_dropped(thing, ground);
        const bool flew = thing.flies();
        thing.frames() += speed_step(app);
        if (flew ? !thing.flies() : vanishes && thing.frames() > kVanishes) thing.take_away();
    }
}

}  // namespace seirinki
