#include "field/actors/vehicles.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "data/engine/map_rules.h"
#include "data/engine/tiles.h"
#include "data/engine/world.h"
#include "field/actors/character_table.h"
#include "field/actors/events.h"
#include "field/actors/followers.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/map/encounters.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "party/story.h"
#include "platform/sound.h"
#include "render/sprite_tables.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kCruisingHeight = 96, kRises = 6, kSinks = -6;
constexpr int kShip = 1, kAirship = 2;

VehiclePlace places(int vehicle) { return SYSDAT::world_ride_pos_idx_tbl[vehicle]; }

/// While an object of this class exists, the party counts as travelling by `ride`, so that land is
/// checked by the rules for that vehicle.
class AsIf {
  public:
    AsIf(GameLib& app, Ride ride) : app_(app), before_(get(app, place::ride_state)) {
        set(app, place::ride_state, static_cast<int>(ride));
    }
    ~AsIf() { set(app_, place::ride_state, before_); }
    AsIf(const AsIf&) = delete;
    AsIf& operator=(const AsIf&) = delete;

  private:
    GameLib& app_;
    int before_;
};

/// Whether a cell is open sea, including cells with glittering water or animals, but not shores and
/// reefs.
bool IsSeaParts(const GameLib& app, int mx, int my) {
    constexpr int kSea = 60, kFirstSight = 62, kLastSight = 65;
    const int pattern = app.map_data_put[mx][my] & 0xffff;
    return pattern == kSea || (pattern >= kFirstSight && pattern <= kLastSight);
}

bool may_land_on(int layer, int pattern) {
    return std::ranges::any_of(SYSDAT::airship_trw_ptn_tbl, [&](const PatternRange& range) {
        return range.layer == layer && pattern >= range.first && pattern <= range.last;
    });
}

/// Whether the party can't go ashore at a cell: at cliffs by the sea, and at landmarks.
bool too_steep(const GameLib& app, int mx, int my) {
    constexpr int kCrag = 59, kLandmark = 41;
    return (app.map_data_put[mx][my] & 0xffff) == kCrag || app.map_ex2_data[mx][my] == kLandmark;
}

bool in_the_way(const GameLib& app, int num) {
    return num >= 0 && num < kFieldCharacters && app.gchr_char_type[num] != kind::in_the_air &&
           app.gchr_image_num[num] != image::airship;
}

/// Parks a vehicle at the party's position.
void park(GameLib& app, int vehicle, int character) {
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    place_character(app, character, x, y);
    world_ride_pos_set(app, vehicle, 0, x);
    world_ride_pos_set(app, vehicle, 1, y);
    world_ride_pos_set(app, vehicle, 2, app.gchr_muki[app.plyIdx] & 3);
    face(app, character, app.gchr_muki[app.plyIdx] & 3);
}

void take_off(GameLib& app) {
    snd_req_sub(app, sound::airship_rises, kChannelEffect);
    app.air_ship_ofy = 0;
    app.air_ship_addy = kRises;
    app.jidou_muki = -1;
}

void board(GameLib& app) {
    const int num = app.plyIdx;
    const int ahead = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_move_muki[num],
                               TalkTo::vehicles);
    app.mini_map_draw_time = 20;
    if (ahead == 3 && world_flg_ride_map_get(app, Vehicle::third)) {
        request_event(app, event_kind::calls_third);
        take_off(app);
    } else if (ahead == kAirship && world_flg_ride_map_get(app, Vehicle::airship)) {
        request_event(app, event_kind::boards_airship);
        take_off(app);
        bgm_req(app, 0);
    }
}

void land_airship(GameLib& app) {
    if (airship_oriru_chk(app, true) == Landing::none ||
        airship_oriru_chk(app, false) == Landing::none)
        return;
    const int num = app.plyIdx;
    const auto cell = [](int at, int size) {
        return static_cast<std::int16_t>(on_grid(at + size / 2, kCell));
    };
    app.air_ship_obj_x = cell(app.gchr_x[num], app.gchr_atr_size_x[num]);
    app.air_ship_obj_y = cell(app.gchr_y[num], app.gchr_atr_size_y[num]);
    app.air_ship_addy = kSinks;
    snd_req_sub(app, sound::airship_lands, kChannelEffect);
    app.jidou_muki = -1;
    app.mini_map_draw_time = 20;
}

void go_ashore(GameLib& app) {
    const Shore ahead = ship_oriru_chk(app);
    if (ahead == Shore::none) return;
    app.jidou_muki = -1;
    if (ahead == Shore::rises) {
        set(app, place::ride_state, static_cast<int>(Ride::airship));
        take_off(app);
        bgm_req(app, 0);
        return;
    }
    if (ride_of(app) != Ride::ship) return;
    request_event(app, event_kind::leaves_ship);
    park(app, 0, kShip);
    app.mini_map_draw_time = 10;
}

/// Moves the airship one step along an axis towards its landing place. Returns true until it has
/// arrived.
bool slide(GameLib& app, std::int16_t& goal, bool across) {
    if (goal == 0) return false;
    const int num = app.plyIdx, step = step_length(app);
    const int at = across ? app.gchr_x[num] : app.gchr_y[num], left = goal - at;
    const int to = std::abs(left) <= step ? goal : at + (left > 0 ? step : -step);
    if (left != 0) face(app, num, across ? (left < 0 ? 2 : 0) : (left < 0 ? 1 : 3));
    move_character(app, num, across ? to : app.gchr_x[num], across ? app.gchr_y[num] : to);
    if (to != goal) return true;
    goal = 0;
    return false;
}

void touch_down(GameLib& app) {
    app.air_ship_ofy = 0;
    const Landing below = airship_oriru_chk(app, false);
    if (below == Landing::none) {
        app.air_ship_addy = kRises;
        return;
    }
    app.air_ship_addy = 0;
    if (below == Landing::land) {
        request_event(app, event_kind::leaves_airship);
        park(app, 1, kAirship);
    }
    {
        const AsIf walking(app, Ride::none);
        map_bgm_req_set(app);
    }
    if (below == Landing::sea) set(app, place::ride_state, static_cast<int>(Ride::ship));
    CelMoveCntSet(app);
    encounter_init(app);
}

}  // namespace

bool world_flg_ride_map_get(const GameLib& app, Vehicle vehicle) {
    const int flag = SYSDAT::world_ride_map_flg_idx_tbl[static_cast<int>(vehicle)];
    return flag != -1 && get(app, place::save_byte(flag)) != 0;
}

void world_flg_ride_map_set(GameLib& app, int vehicle, int parked) {
    const int flag = SYSDAT::world_ride_map_flg_idx_tbl[vehicle];
    if (flag != -1) set(app, place::save_byte(flag), parked);
}

int world_ride_pos_get(const GameLib& app, int vehicle, int axis) {
    const VehiclePlace at = places(vehicle);
    if (axis == 2) return get(app, place::save_byte(at.direction));
    return get(app, place::save16(axis == 0 ? at.x : at.y));
}

void world_ride_pos_set(GameLib& app, int vehicle, int axis, int at) {
    const VehiclePlace kept = places(vehicle);
    if (axis == 2) return set(app, place::save_byte(kept.direction), at);
    set(app, place::save16(axis == 0 ? kept.x : kept.y), at);
}

int ship_beside(const GameLib& app) {
    constexpr int kAside = 3 * kCell / 2, kSail = 2 * kCell;
    if (!on_foot(app) || !world_flg_ride_map_get(app, Vehicle::ship)) return -1;
    const int dx = app.gchr_x[kShip] - app.gchr_x[app.plyIdx],
              dy = app.gchr_y[kShip] - app.gchr_y[app.plyIdx];
    const Step way = step_towards(app.gchr_muki[app.plyIdx] & 3);
    const bool looks = dx * way.x + dy * way.y > kCell / 2;
    return looks && std::abs(dx) <= kAside && dy <= kSail && dy >= -kAside ? kShip : -1;
}

Shore ship_oriru_chk(GameLib& app) {
    const int num = app.plyIdx;
    const Step ahead = step_towards(app.gchr_muki[num]);
    const int x = app.gchr_x[num] + ahead.x * kCell, y = app.gchr_y[num] + ahead.y * kCell;
    app.ship_chk_cancel = 1;
    const bool stands = land_hit_chk(app, num, x, y, -1) != 0;
    app.ship_chk_cancel = 0;
    const bool free = stands && !in_the_way(app, chr_hit_chk2(app, num, x, y)) &&
                      !too_steep(app, x / kCell, y / kCell);
    if (free) return Shore::land;
    return has_passed(app, Gate::ship_rises) ? Shore::rises : Shore::none;
}

Landing airship_oriru_chk(GameLib& app, bool nearest_cell) {
    const int num = app.plyIdx;
    int x = app.gchr_x[num], y = app.gchr_y[num];
    if (nearest_cell) {
        x = on_grid(x + app.gchr_atr_size_x[num] / 2, kCell);
        y = on_grid(y + app.gchr_atr_size_y[num] / 2, kCell);
    }
    const int mx = x / kCell, my = y / kCell;
    const AsIf walking(app, Ride::none);
    if (land_hit_chk(app, num, x, y, -1) == 0) {
        const AsIf flying(app, Ride::airship);
        const bool over_it = land_hit_chk(app, num, x, y, -1) != 0;
        if (!over_it) return Landing::none;
        if (IsSeaParts(app, mx, my)) return Landing::sea;
    }
    if (chr_hit_chk2(app, num, x, y) >= 0 ||
        talk_chk(app, num, x, y, app.gchr_move_muki[num], TalkTo::things) >= 0)
        return Landing::none;
    const int above = getMapExData(app, mx, my, -1, -1);
    const bool upper = above != -1;
    const int pattern =
        (upper ? above : app.map_data_put[mx][my] & 0xffff) + SYSDAT::map_layer_ptn_ofs_tbl[upper];
    return may_land_on(upper, pattern) ? Landing::land : Landing::none;
}

void ship_btn_ctrl(GameLib& app, int ahead) {
    app.ship_btn_ctrl_typ = 0;
    if (!on_world_map(app)) return;
    if (on_foot(app)) {
        if (ahead == 1 || ahead == 3) app.ship_btn_ctrl_typ = 3;
        if (ahead == 2) app.ship_btn_ctrl_typ = 2;
    } else if (in_airship(app)) {
        app.ship_btn_ctrl_typ = airship_oriru_chk(app, true) != Landing::none &&
                                airship_oriru_chk(app, false) != Landing::none;
    } else {
        app.ship_btn_ctrl_typ = static_cast<int>(ship_oriru_chk(app));
    }
}

void GetOffShipCtrl(GameLib& app) {
    if (on_foot(app)) return board(app);
    if (in_airship(app)) return land_airship(app);
    go_ashore(app);
}

void changeCharAirShipWorp2Char(GameLib& app) {
    app.air_ship_addy = app.air_ship_ofy = 0;
    world_flg_ride_map_set(app, static_cast<int>(Vehicle::airship), 1);
    Dot at = {get(app, place::map_marker_x), get(app, place::map_marker_y)};
    for (const SYSDAT::AirshipLanding& landing : SYSDAT::air_ship_worp_pos_tbl) {
        if (landing.map == get(app, place::map))
            at = {landing.cell.x * kCell, landing.cell.y * kCell};
    }
    world_ride_pos_set(app, 1, 0, at.x);
    world_ride_pos_set(app, 1, 1, at.y);
    set(app, place::ride_state, static_cast<int>(Ride::none));
    fairy_init(app);
}

bool airship_moves(GameLib& app) {
    if (!app.air_ship_addy && !app.air_ship_obj_x && !app.air_ship_obj_y) return false;
    if (slide(app, app.air_ship_obj_x, true) || slide(app, app.air_ship_obj_y, false)) return true;
    app.air_ship_ofy = static_cast<std::int16_t>(app.air_ship_ofy + app.air_ship_addy);
    if (app.air_ship_ofy >= kCruisingHeight) {
        app.air_ship_ofy = kCruisingHeight;
        app.air_ship_addy = 0;
    } else if (app.air_ship_ofy <= 0) {
        touch_down(app);
    }
    return true;
}

}  // namespace seirinki
