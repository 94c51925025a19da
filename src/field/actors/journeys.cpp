/*
 * Carries out a warp whose target the event parameters in `makParDat` describe. `follow_warp`
 * either moves the party within the map at once or stores the target in the `worp` fields and
 * requests a map change. `leave_map` turns that stored target into the saved map and part, and
 * notes which place the party left and which it enters.
 */
#include "field/actors/journeys.h"

#include <utility>

#include "field/actors/frame.h"
#include "field/actors/warps.h"
#include "field/map/entry.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kOtherMap = 6, kOtherMapValues = 4, kForcedSteps = 4;

/// A map and its part share one number.
constexpr int map_of(int code) { return code >> 2 & 63; }
// Code 22 is map 5, part 2: the low two bits hold the part, the six above them the map.
constexpr int part_of(int code) { return code & 3; }

/// The name of the new place, and the place on the world map that is open from now on.
void note_place(GameLib& app) {
    constexpr int kLastTown = 12;
    if (app.worp_name_bk != -1) {
        set(app, place::place_name, app.worp_name_bk);
        if (app.worp_name_bk <= kLastTown) set(app, place::last_town, app.worp_name_bk);
    }
    // Counts from 1, so both 0 and the cleared value -1 open nothing.
    if (app.worp_bit_bk >= 1) {
        set(app, place::escape_point, app.worp_bit_bk);
        set(app, place::open_warp_points[app.worp_bit_bk - 1], 1);
    }
    app.worp_name_bk = app.worp_bit_bk = -1;
}

}  // namespace

void follow_warp(GameLib& app) {
    const int x = app.makParDat[0], y = app.makParDat[1], facing = app.makParDat[2];
    worp_chr_clr(app);
    if (app.makParCnt < kOtherMapValues) {
        chara_worp(app, x, y, facing);
        app.ply_atr_now_eve_set_flg = true;
        return;
    }
    app.worpPosX = x;
    app.worpPosY = y;
    app.worpMuki = static_cast<std::int8_t>(facing);
    // The shift leaves part 0, so map 5 is stored as 20.
    app.worpMap = app.makParDat[3] << 2;
    app.worpFlg = 1;
    set(app, place::map_change_request, kOtherMap);
}

void leave_map(GameLib& app) {
    constexpr int kLastPlace = 44;
    // Has to be read before `note_place` overwrites it with the new name.
    const int here = get(app, place::place_name), map = map_of(app.worpMap);
    if (here >= 1 && here <= kLastPlace) set(app, place::last_warp, here);
    worp_char_make_set(app);
    gameSystem& sys = *app.sys;
    // The flag is handed over and cleared, so it counts for one departure.
    sys.statAirShipWorp2Char = std::exchange(sys.hitAirShipWorp2Char, false);
    checkMapInEveTyp(app, map);
    forget_tap(app);
    set(app, place::map, map);
    set(app, place::map_part, part_of(app.worpMap));
    note_place(app);
    set(app, place::no_save_area, 0);
    set(app, place::screen_fill, 0);
    set(app, place::tint_mode, 0);
    app.worpWalk = kForcedSteps;
}

}  // namespace seirinki
