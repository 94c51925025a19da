#include "field/map/top_objects.h"

#include <algorithm>
#include <array>

#include "common/random.h"
#include "effects/map_look.h"
#include "field/map/views.h"
#include "render/patterns.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int8_t kFree = -1;
constexpr int kFirstCloud = 1050;
constexpr int kFramesOnMaps = 1200, kFramesOnWorld = 1800;

struct SkyAreas {
    int map;
    std::array<int, 3> areas;
};
/// Maps 1 to 12 and 42 have clouds, most of them over their first area.
constexpr SkyAreas kSkies[] = {{1, {0, 5, 6}}, {7, {0, 8, 0}}};

bool on_world(const GameLib& app) { return get(app, place::map) <= 0; }

bool has_sky(const GameLib& app) {
    const int map = get(app, place::map), area = GetMapStopAreaView(app);
    if (on_world(app)) return true;
    for (const SkyAreas& sky : kSkies) {
        if (sky.map == map) return std::ranges::find(sky.areas, area) != sky.areas.end();
    }
    return (map <= 12 || map == 42) && area == 0;
}

void make_cloud(GameLib& app) {
    const auto slot = std::ranges::find(app.map_top_obj_use, kFree);
    if (slot == app.map_top_obj_use.end()) return;
    const auto i = slot - app.map_top_obj_use.begin();
    const int kind = srnd(app) & 7;
    const int pattern = kFirstCloud + srnd(app) % 3;
    *slot = 0;
    app.map_top_obj_ptn[i] = pattern;
    app.map_top_obj_x[i] = static_cast<float>(app.scr_x + 100 * (kind + 1) + srnd(app) % 120 - 60);
    app.map_top_obj_y[i] = static_cast<float>(app.scr_y - 2 * get_ptn_height(app, pattern));
    app.map_top_obj_spdx[i] = -0.25F;
    app.map_top_obj_spdy[i] = kind % 4 == 1 || kind % 4 == 2 ? 0.5F : 0.25F;
    app.map_top_obj_alpha[i] = 100;
}

}  // namespace

void map_top_obj_init(GameLib& app) {
    app.map_top_obj_use.fill(kFree);
    app.map_top_obj_make_time = 0;
    map_top_obj_chk(app);
}

void map_top_obj_chk(GameLib& app) {
    ImageEffectSet(app);
    app.map_top_obj_on = has_sky(app);
}

void map_top_obj_draw(GameLib& app) {
    const bool hidden = get(app, place::tile_animation_off) || app.rireki_disp_flg;
    if (!app.map_top_obj_on || hidden) return;
    const int rhythm = on_world(app) ? kFramesOnWorld : kFramesOnMaps;
    const bool due = !Scr_lock_chk(app) && ++app.map_top_obj_make_time % rhythm == 0;
    if (due && !get(app, place::clouds_off)) make_cloud(app);
    for (std::size_t i = 0; i < app.map_top_obj_use.size(); ++i) {
        if (app.map_top_obj_use[i] == kFree) continue;
        if (!app.menuBackDrawFlg) {
            app.map_top_obj_x[i] += app.map_top_obj_spdx[i];
            app.map_top_obj_y[i] += app.map_top_obj_spdy[i];
        }
        draw_ptn_sub2(app, app.map_top_obj_ptn[i],
                      app.map_top_obj_x[i] - static_cast<float>(app.scr_x),
                      app.map_top_obj_y[i] - static_cast<float>(app.scr_y), 200, 200, 0,
                      app.map_top_obj_alpha[i], 100);
    }
}

void map_top_obj_ofs_add(GameLib& app, int dx, int dy) {
    for (std::size_t i = 0; i < app.map_top_obj_use.size(); ++i) {
        app.map_top_obj_x[i] += static_cast<float>(dx);
        app.map_top_obj_y[i] += static_cast<float>(dy);
    }
}

}  // namespace seirinki
