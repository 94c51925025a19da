#include "field/map/clouds.h"

#include <algorithm>

#include "common/random.h"
#include "data/engine/world.h"
#include "effects/bloom.h"
#include "field/actors/current_ride.h"
#include "field/map/tiles.h"
#include "field/map/views.h"
#include "render/images.h"
#include "render/patterns.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFogBankPattern = 1053;
constexpr int kFramesOnMaps = 1200, kFramesOnWorld = 1800;
constexpr int kCloudZoom = 2;

/// What is drawn over the map. Clouds drift across it; banks of fog grow and shrink in place.
enum SkyObject : int8_t { kNoObject = -1, kClouds = 0, kFogBanks = 2 };

SkyObject sky_object(const GameLib& app) {
    if (on_world_map(app)) return kClouds;
    // The first number of a row is the kind of object, the others are the areas that have it.
    const List<int> row = SYSDAT::top_obj_make_area_tbl[get(app, saved::map) - 1];
    if (row.size() < 2) return kNoObject;
    const int area = GetMapStopAreaView(app);
    const bool is_here = std::find(row.begin() + 1, row.end(), area) != row.end();
    return is_here ? static_cast<SkyObject>(row[0]) : kNoObject;
}

/// Returns the value of a swing at `time`. It moves from `from` to `to` and back once per period.
int swing_value(const Oscillation& swing, int time) {
    const int half = swing.period / 2, passed = time % swing.period;
    const int distance = passed < half ? passed : swing.period - passed;
    return swing.from + (swing.to - swing.from) * std::min(distance, half) / half;
}

void map_top_obj_make(GameLib& app, SkyObject kind) {
    const auto slot = std::ranges::find(app.map_top_obj_use, kNoObject);
    if (slot == app.map_top_obj_use.end()) return;
    const auto i = slot - app.map_top_obj_use.begin();
    // The tables contain eight routes for clouds and then eight for banks of fog.
    constexpr int kRouteCount = 8, kCloudPatterns = 3, kMaxShift = 60;
    const bool is_fog = kind == kFogBanks;
    const int route = srnd(app) % kRouteCount + (is_fog ? kRouteCount : 0);
    const CloudStart start = SYSDAT::top_obj_make_tbl[route];
    const CloudSpeed drift = SYSDAT::top_obj_spd_tbl[route];
    const int pattern = start.pattern + (is_fog ? 0 : srnd(app) % kCloudPatterns);
    *slot = kind;
    app.map_top_obj_ptn[i] = pattern;
    const int above = get_ptn_height(app, pattern) * (is_fog ? 1 : kCloudZoom);
    int x = app.scr_x + start.x, y = app.scr_y - above;
    // When zoomed out, more of the map is visible on all sides, so the object starts twice as far
    // from the middle of the screen.
    if (app.sys->layer_zoom[kMapLayer] != 1) {
        const int middle = app.scr_x + app.sys->screen_width / 2;
        x = middle + 2 * (x - middle);
        y -= app.sys->screen_height / 2;
    }
    app.map_top_obj_x[i] = static_cast<float>(x + srnd(app) % (2 * kMaxShift) - kMaxShift);
    app.map_top_obj_y[i] = static_cast<float>(y);
    app.map_top_obj_spdx[i] = drift.x;
    app.map_top_obj_spdy[i] = drift.y;
    app.map_top_obj_alpha[i] = 100;
}

void draw_bank(GameLib& app, std::size_t i, Vec2 at) {
    constexpr int kStaggerFrames = 97;  // so that the banks don't grow and shrink together
    const int time = app.sysTim + kStaggerFrames * static_cast<int>(i);
    const FogBank bank = SYSDAT::kumo2_ctrl_tbl[i % SYSDAT::kumo2_ctrl_tbl.size()];
    const int height_percent = swing_value(bank.height, time),
              width_percent = swing_value(bank.width, time);
    const Vec2 size_times_100(get_ptn_width(app, kFogBankPattern) * width_percent,
                              get_ptn_height(app, kFogBankPattern) * height_percent);
    const Vec2 corner = at - size_times_100 * (1 / 200.0F);  // half the size: `at` is the middle
    draw_ptn_sub2(
        app, kFogBankPattern, corner.x, corner.y,
        {.zoom = {width_percent, height_percent}, .alpha = swing_value(bank.alpha, time)});
}

/// Makes a new object appear from time to time.
void make_object_if_due(GameLib& app) {
    if (Scr_lock_chk(app)) return;
    const int interval = on_world_map(app) ? kFramesOnWorld : kFramesOnMaps;
    ++app.map_top_obj_make_time;
    const bool is_due = app.map_top_obj_make_time % interval == 0;
    if (is_due && !get(app, saved::clouds_off)) map_top_obj_make(app, sky_object(app));
}

}  // namespace

void map_top_obj_init(GameLib& app) {
    char_font_set(app, kCloudSheets);
    app.map_top_obj_use.fill(kNoObject);
    app.map_top_obj_make_time = 0;
    map_top_obj_chk(app);
}

void map_top_obj_chk(GameLib& app) {
    ImageEffectSet(app);
    app.map_top_obj_on = sky_object(app) != kNoObject;
}

void map_top_obj_draw(GameLib& app) {
    const bool hidden = get(app, saved::tile_animation_off) || app.rireki_disp_flg;
    if (!app.map_top_obj_on || hidden) return;
    make_object_if_due(app);
    for (std::size_t i = 0; i < app.map_top_obj_use.size(); ++i) {
        if (app.map_top_obj_use[i] == kNoObject) continue;
        if (!app.menuBackDrawFlg && !GetAnimationStopFlag(app)) {
            app.map_top_obj_x[i] += app.map_top_obj_spdx[i];
            app.map_top_obj_y[i] += app.map_top_obj_spdy[i];
        }
        const Vec2 at(app.map_top_obj_x[i] - static_cast<float>(app.scr_x),
                      app.map_top_obj_y[i] - static_cast<float>(app.scr_y));
        if (app.map_top_obj_use[i] == kFogBanks) {
            draw_bank(app, i, at);
        } else {
            draw_ptn_sub2(app, app.map_top_obj_ptn[i], at.x, at.y,
                          {.zoom = Vec2(100 * kCloudZoom), .alpha = app.map_top_obj_alpha[i]});
        }
    }
}

void map_top_obj_ofs_add(GameLib& app, int dx, int dy) {
    for (std::size_t i = 0; i < app.map_top_obj_use.size(); ++i) {
        app.map_top_obj_x[i] += static_cast<float>(dx);
        app.map_top_obj_y[i] += static_cast<float>(dy);
    }
}

}  // namespace seirinki
