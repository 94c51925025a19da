#include "field/actors/map_change.h"

#include <utility>

#include "common/travel.h"
#include "data/engine/world.h"
#include "data/tables/map_files.h"
#include "field/actors/carrying.h"
#include "field/actors/current_ride.h"
#include "field/actors/frame.h"
#include "field/actors/pair.h"
#include "field/actors/press_buffer.h"
#include "field/actors/warps.h"
#include "field/map/map_entry.h"
#include "field/map/mini_map.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Stores the name of the new place, and unlocks that place on the world map.
void register_new_place(GameLib& app) {
    constexpr int kLastTown = 12;
    if (app.worp_name_bk != -1) {
        set(app, saved::location, app.worp_name_bk);
        if (app.worp_name_bk <= kLastTown) set(app, saved::last_town, app.worp_name_bk);
    }
    if (app.worp_bit_bk >= 1) {
        set(app, saved::escape_point, app.worp_bit_bk);
        set(app, saved::open_warp_points[app.worp_bit_bk - 1], 1);
    }
    app.worp_name_bk = app.worp_bit_bk = -1;
}

/// Moves the party's marker on the world map if the party has reached another place without
/// crossing the world map.
void move_world_map_marker(GameLib& app, int from, int to) {
    if (from < 1 || to < 1 || from == to) return;
    for (int i = 0; i < SYSDAT::map_escape_tbl.size(); ++i) {
        if (SYSDAT::map_escape_tbl[i].map == to) return set_map_pos(app, i + 1);
    }
}

/// In towns, plays the sound of a door when the party enters or leaves a house, and the sound of
/// stairs when it changes floors.
void play_door_sound(GameLib& app, int x, int y) {
    constexpr int kOutside = 0;
    constexpr char kTownPrefix = 'm';  // of the names of map files
    if (GDAT::map_stems[get(app, saved::map)].stem[0] != kTownPrefix) return;
    const int current_area = map_stop_area_chk(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    const bool is_door = current_area == kOutside || map_stop_area_chk(app, x, y) == kOutside;
    snd_req_sub(app, is_door ? sound::door : sound::stairs, kChannelEffect);
}

}  // namespace

void start_map_change(GameLib& app, int mode) {
    constexpr int kWalkInMode = 99, kFirstVehicle = 192, kLastVehicle = 196;
    worp_chr_clr(app);
    cancel_tap_walk(app);
    if (!is_active(app, app.plyIdx)) return;
    efe_wait_set(app, iris_step::closing);
    app.worpPosX = -1;
    app.worpFlg = static_cast<std::int8_t>(mode == kWalkInMode ? MapEntry::walk_in_with_name
                                                               : MapEntry::appear_with_name);
    constexpr int kMapCodeBits = 0xff;
    const auto& parameters = app.makParDat;
    const bool is_vehicle =
        app.makParCnt == 1 && parameters[0] >= kFirstVehicle && parameters[0] <= kLastVehicle;
    // The number of parameters determines the kind of destination.
    enum { same_map = 0, other_map = 1, no_destination = 2, position_here = 3 };
    switch (app.makParCnt) {
        case same_map:
            app.worpMap = map_code(get(app, saved::map), get(app, saved::map_part));
            break;
        case other_map:
            if (!is_vehicle) app.worpMap = parameters[0];
            break;
        case no_destination:
            return;
        case position_here: {
            const int x = parameters[0], y = parameters[1], facing = parameters[2];
            play_door_sound(app, x, y);
            return chara_worp(app, x, y, facing);
        }
        default:  // a position on another map
            app.worpPosX = parameters[0];
            app.worpPosY = parameters[1];
            app.worpMuki = static_cast<std::int8_t>(parameters[2]);
            app.worpMap = parameters[3] & kMapCodeBits;
    }
    // For vehicles, the screen stays black until the scripts continue.
    set(app, saved::map_change_request,
        is_vehicle ? map_request::screen_held : map_request::other_map);
}

void prepare_map_change(GameLib& app) {
    constexpr int kLastPlace = 44;
    store_partner(app);
    clear_carried(app);
    const int current_location = get(app, saved::location), map = map_from_code(app.worpMap);
    if (current_location >= 1 && current_location <= kLastPlace)
        set(app, saved::last_warp, current_location);
    worp_char_make_set(app);
    gameSystem& sys = *app.sys;
    sys.statAirShipWorp2Char = std::exchange(sys.hitAirShipWorp2Char, false);
    checkMapInEveTyp(app, map);
    cancel_tap_walk(app);
    if (on_world_map(app)) {
        ignore_taps_on_entry(app);
    } else {
        ignore_taps_after_warp(app);
    }
    move_world_map_marker(app, get(app, saved::map), map);
    set(app, saved::map, map);
    set(app, saved::map_part, map_part_from_code(app.worpMap));
    register_new_place(app);
    set(app, saved::no_save_area, 0);
    set(app, saved::screen_fill, 0);
    set(app, saved::tint_mode, 0);
    set(app, saved::split_view, 0);  // the second view follows a character of the old map
    app.worpWalk = kForcedSteps;
}

}  // namespace seirinki
