/*
 * Keeps a fixed pool of clouds and fog banks in parallel arrays that share one index;
 * `map_top_obj_use` tells which slots are taken and by what. `map_top_obj_init` empties the pool,
 * and `map_top_obj_chk` stores whether the current place has a sky at all. Once per frame,
 * `map_top_obj_draw` spawns an object when one is due, then moves and draws those in use.
 * Positions are in map pixels, and the scroll position is subtracted only for drawing.
 */
#include "field/map/top_objects.h"

#include <algorithm>

#include "common/random.h"
#include "data/engine/world.h"
#include "effects/map_look.h"
#include "field/map/views.h"
#include "render/images.h"
#include "render/patterns.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstCloud = 1050, kBank = 1053;
constexpr int kFramesOnMaps = 1200, kFramesOnWorld = 1800;

/// What drifts over a place; clouds pass by, banks of fog swell and sink where they are.
enum Sky : int8_t { kFree = -1, kClouds = 0, kBanks = 2 };

bool on_world(const GameLib& app) { return get(app, place::map) <= 0; }

Sky sky(const GameLib& app) {
    if (on_world(app)) return kClouds;
    const List<int> over = SYSDAT::top_obj_make_area_tbl[get(app, place::map) - 1];
    const int area = GetMapStopAreaView(app);
    // The first entry is the sky and the others are the areas that have it: {2, 5, 7} means fog
    // banks in areas 5 and 7. A row without areas gives `kFree`.
    const bool here =
        over.size() > 1 && std::find(over.begin() + 1, over.end(), area) != over.end();
    return here ? static_cast<Sky>(over[0]) : kFree;
}

/// A value that goes from one end to the other and back.
struct Swell {
    int from, to, frames;
    int at(int time) const {
        const int half = frames / 2, passed = time % frames;
        // For {40, 15, 250}, time 50 and time 200 are both 50 frames away from an end, which gives
        // 40 - 25 * 50 / 125 = 30. With an odd number of frames, `away` can exceed `half` by one,
        // so it is limited below to keep the value from passing `to`.
        const int away = passed < half ? passed : frames - passed;
        return from + (to - from) * std::min(away, half) / half;
    }
};
/// Of a bank: its opacity, height and width in percent.
constexpr Swell kSwells[8][3] = {
    {{40, 15, 250}, {150, 200, 400}, {200, 250, 350}},
    {{30, 20, 300}, {210, 250, 350}, {150, 180, 420}},
    {{20, 35, 330}, {160, 180, 510}, {120, 130, 320}},
    {{45, 25, 410}, {180, 200, 420}, {200, 220, 340}},
    {{30, 40, 370}, {200, 170, 435}, {180, 190, 515}},
    {{10, 40, 330}, {170, 210, 440}, {160, 190, 320}},
    {{20, 35, 350}, {180, 200, 750}, {120, 150, 400}},
    {{5, 30, 750}, {175, 200, 315}, {220, 180, 650}},
};

// Fills the first free slot, or does nothing if all are taken. `way` selects both the starting
// column and the falling speed.
void make_cloud(GameLib& app, Sky kind) {
    const auto slot = std::ranges::find(app.map_top_obj_use, kFree);
    if (slot == app.map_top_obj_use.end()) return;
    const auto i = slot - app.map_top_obj_use.begin();
    const int way = srnd(app) & 7;
    const int pattern = kind == kBanks ? kBank : kFirstCloud + srnd(app) % 3;
    *slot = kind;
    app.map_top_obj_ptn[i] = pattern;
    app.map_top_obj_x[i] = static_cast<float>(app.scr_x + 100 * (way + 1) + srnd(app) % 120 - 60);
    // The object starts above the screen. Clouds are drawn at 200 percent, so they need twice the
    // height of their pattern.
    const int above = get_ptn_height(app, pattern) * (kind == kBanks ? 1 : 2);
    app.map_top_obj_y[i] = static_cast<float>(app.scr_y - above);
    app.map_top_obj_spdx[i] = -0.25F;
    // Ways 1, 2, 5 and 6 fall twice as fast as the others, so neighbouring objects don't all move
    // in step.
    app.map_top_obj_spdy[i] = way % 4 == 1 || way % 4 == 2 ? 0.5F : 0.25F;
    app.map_top_obj_alpha[i] = 100;
}

void draw_bank(GameLib& app, std::size_t i, Vec2 at) {
    // The offset per slot keeps banks that share a row of `kSwells`, such as 0 and 8, out of
    // phase.
    const int time = app.sysTim + 97 * static_cast<int>(i);
    const Swell(&swell)[3] = kSwells[i % std::size(kSwells)];
    const int high = swell[1].at(time), wide = swell[2].at(time);
    const Vec2 half(get_ptn_width(app, kBank) * wide, get_ptn_height(app, kBank) * high);
    // The position of a bank is its centre. A pattern 100 pixels wide at 250 percent covers 250
    // pixels, so its corner is 100 * 250 / 200 = 125 pixels to the left.
    const Vec2 corner = at - half * (1 / 200.0F);
    draw_ptn_sub2(app, kBank, corner.x, corner.y, static_cast<float>(wide),
                  static_cast<float>(high), 0, swell[0].at(time), 100);
}

}  // namespace

void map_top_obj_init(GameLib& app) {
    char_font_set(app, kCloudSheets);
    app.map_top_obj_use.fill(kFree);
    app.map_top_obj_make_time = 0;
    map_top_obj_chk(app);
}

void map_top_obj_chk(GameLib& app) {
    ImageEffectSet(app);
    app.map_top_obj_on = sky(app) != kFree;
}

void map_top_obj_draw(GameLib& app) {
    const bool hidden = get(app, place::tile_animation_off) || app.rireki_disp_flg;
    if (!app.map_top_obj_on || hidden) return;
    const int rhythm = on_world(app) ? kFramesOnWorld : kFramesOnMaps;
    // The counter stands still while the field is locked. If clouds are switched off when one is
    // due, that one is skipped and the next comes a full period later.
    const bool due = !Scr_lock_chk(app) && ++app.map_top_obj_make_time % rhythm == 0;
    if (due && !get(app, place::clouds_off)) make_cloud(app, sky(app));
    for (std::size_t i = 0; i < app.map_top_obj_use.size(); ++i) {
        if (app.map_top_obj_use[i] == kFree) continue;
        if (!app.menuBackDrawFlg) {
            app.map_top_obj_x[i] += app.map_top_obj_spdx[i];
            app.map_top_obj_y[i] += app.map_top_obj_spdy[i];
        }
        const Vec2 at(app.map_top_obj_x[i] - static_cast<float>(app.scr_x),
                      app.map_top_obj_y[i] - static_cast<float>(app.scr_y));
        if (app.map_top_obj_use[i] == kBanks) {
            draw_bank(app, i, at);
        } else {
            draw_ptn_sub2(app, app.map_top_obj_ptn[i], at.x, at.y, 200, 200, 0,
                          app.map_top_obj_alpha[i], 100);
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
