/*
 * Moves the party between walking, the ship and the airship, and animates the airship's ascent and
 * landing. `ship_btn_ctrl` works out what the confirm button would do, and `GetOffShipCtrl`
 * decides afresh and starts an event, an ascent or a landing. These only set the movement state in
 * `GameLib`: `air_ship_addy` (vertical speed), `air_ship_ofy` (height) and
 * `air_ship_obj_x`/`air_ship_obj_y` (the cell to slide to). `update_airship` then advances that
 * state frame by frame and settles the outcome at height 0. Parking places and parked flags are
 * saved variables, found through tables.
 */
#include "field/actors/vehicles.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "data/engine/map_rules.h"
#include "data/engine/tiles.h"
#include "data/engine/world.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/events.h"
#include "field/actors/followers.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/terrain.h"
#include "field/map/encounters.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "party/story_points.h"
#include "platform/sound.h"
#include "render/sprite_tables.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A full ascent or descent takes 96 / 6 = 16 updates and meets its limit exactly.
constexpr int kCruisingHeight = 96, kAscentSpeed = 6, kDescentSpeed = -6;
/// The argument `slide_facing` of `land_hit_chk` for a position that isn't reached by sliding.
constexpr int kNoSlide = -1;
/// How long the mini map stays visible when the party boards, lands or leaves a vehicle.
constexpr int kMiniMapFramesInAirship = 20, kMiniMapFramesInShip = 10;

// This table starts with the ship, hence the -1. The table of parked flags is indexed by the
// vehicle's number itself.
VehicleVariables parking_variables(Vehicle vehicle) {
    return SYSDAT::world_ride_pos_idx_tbl[static_cast<int>(vehicle) - 1];
}

/// While an object of this class exists, the party counts as travelling by `ride`, so that land is
/// checked by the rules for that vehicle.
class RideOverride {
  public:
    // `before_` is read in the initializer list, before the body overwrites the state.
    RideOverride(GameLib& app, Ride ride) : app_(app), before_(get(app, saved::vehicle_state)) {
        set(app, saved::vehicle_state, static_cast<int>(ride));
    }
    // Restores the state on every return path. Nested overrides end in reverse order, so an inner
    // one brings back the ride set by the outer one.
    ~RideOverride() { set(app_, saved::vehicle_state, before_); }
    RideOverride(const RideOverride&) = delete;
    RideOverride& operator=(const RideOverride&) = delete;

  private:
    GameLib& app_;
    int before_;
};

/// Returns the pattern of the base layer at a cell.
int ground_pattern(const GameLib& app, int mx, int my) {
    constexpr int kPatternBits = 0xffff;
    return app.map_data_put[mx][my] & kPatternBits;
}

/// Whether a cell is open sea, including cells with glittering water or animals, but not shores and
/// reefs.
bool IsSeaParts(const GameLib& app, int mx, int my) {
    // Pattern 61 lies between the two cases and doesn't count as open sea.
    constexpr int kOpenSea = 60, kFirstSeaFeature = 62, kLastSeaFeature = 65;
    const int pattern = ground_pattern(app, mx, my);
    return pattern == kOpenSea || (pattern >= kFirstSeaFeature && pattern <= kLastSeaFeature);
}

// `layer` is 0 for the base layer and 1 for the upper one. `pattern` must already include that
// layer's offset from `map_layer_ptn_ofs_tbl`. Both ends of a range belong to it.
bool can_land_on_pattern(int layer, int pattern) {
    return std::ranges::any_of(SYSDAT::airship_trw_ptn_tbl, [&](const PatternRange& range) {
        return range.layer == layer && pattern >= range.first && pattern <= range.last;
    });
}

/// Whether the party can't go ashore at a cell: at cliffs by the sea, and at landmarks.
bool is_shore_blocked(const GameLib& app, int mx, int my) {
    constexpr int kCrag = 59, kLandmark = 41;
    return ground_pattern(app, mx, my) == kCrag || app.map_ex2_data[mx][my] == kLandmark;
}

// `num` is the result of a collision check. The range test comes first because it guards the array
// accesses; a number outside the table, such as -1, blocks nothing.
bool blocks_landing(const GameLib& app, int num) {
    return num >= 0 && num < kFieldCharacters &&
           app.gchr_char_type[num] != character_type::airborne &&
           app.gchr_image_num[num] != image::airship;
}

/// Parks a vehicle at the party's position.
void park_vehicle(GameLib& app, Vehicle vehicle) {
    // Updates both the field character on the map and the saved parking place, which have to
    // agree. The parked flag is left as it is.
    const int character = static_cast<int>(vehicle);
    const int facing = straight_facing(app.gchr_muki[app.plyIdx]);
    const auto [x, y] = position_of(app, app.plyIdx);
    set_position_and_home(app, character, x, y);
    set_facing(app, character, facing);
    world_ride_pos_set(app, vehicle, {x, y, facing});
}

void start_ascent(GameLib& app) {
    snd_req_sub(app, sound::airship_rises, kChannelEffect);
    app.air_ship_ofy = 0;
    app.air_ship_addy = kAscentSpeed;
    // -1 means that no automatic walk is under way.
    app.jidou_muki = -1;
}

void board_vehicle(GameLib& app) {
    const int num = app.plyIdx;
    const int ahead = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_move_muki[num],
                               TalkTarget::vehicles);
    app.mini_map_draw_time = kMiniMapFramesInAirship;
    // Being in front of the party isn't enough: the vehicle's parked flag must be set too. The
    // ship isn't handled here.
    if (ahead == kThirdVehicleCharacter && world_flg_ride_map_get(app, Vehicle::third)) {
        request_event(app, event_kind::board_third_vehicle);
        start_ascent(app);
    } else if (ahead == kAirshipCharacter && world_flg_ride_map_get(app, Vehicle::airship)) {
        request_event(app, event_kind::board_airship);
        start_ascent(app);
        bgm_req(app, kFlightMusic);
    }
}

bool can_land(GameLib& app) {
    // The airship slides to the nearest cell before it sinks, so that cell has to be suitable as
    // well as the present position.
    return airship_oriru_chk(app, LandingSpot::nearest_cell) != Landing::none &&
           airship_oriru_chk(app, LandingSpot::own_position) != Landing::none;
}

void start_landing(GameLib& app) {
    if (!can_land(app)) return;
    const int num = app.plyIdx;
    // Adding half the size before rounding down gives the nearest cell. A character one cell wide
    // at 2.6 cells becomes 3.1 and lands on 3; at 2.4 it becomes 2.9 and lands on 2.
    const auto cell = [](int at, int size) {
        return static_cast<std::int16_t>(round_down(at + size / 2, kCellSize));
    };
    // This has to match the rounding for `LandingSpot::nearest_cell` in `airship_oriru_chk`, so
    // that the airship slides to the very cell that was tested.
    app.air_ship_obj_x = cell(app.gchr_x[num], app.gchr_atr_size_x[num]);
    app.air_ship_obj_y = cell(app.gchr_y[num], app.gchr_atr_size_y[num]);
    // The speed is set at once, but `update_airship` leaves the height alone until the slide is
    // over.
    app.air_ship_addy = kDescentSpeed;
    snd_req_sub(app, sound::airship_lands, kChannelEffect);
    app.jidou_muki = -1;
    app.mini_map_draw_time = kMiniMapFramesInAirship;
}

void perform_ship_action(GameLib& app) {
    const VehicleAction action = ship_oriru_chk(app);
    if (action == VehicleAction::none) return;
    app.jidou_muki = -1;
    // Unlike boarding on foot, this needs no event: the ride changes immediately, and the ascent
    // follows.
    if (action == VehicleAction::take_off) {
        set(app, saved::vehicle_state, static_cast<int>(Ride::airship));
        start_ascent(app);
        bgm_req(app, kFlightMusic);
        return;
    }
    // Other rides, such as the moored ship, also get this far, but only the ship can be left this
    // way.
    if (current_ride(app) != Ride::ship) return;
    request_event(app, event_kind::leave_ship);
    // The ship stays where the party is now, not at the cell ahead that was tested for going
    // ashore.
    park_vehicle(app, Vehicle::ship);
    app.mini_map_draw_time = kMiniMapFramesInShip;
}

/// Moves a coordinate one step towards its goal.
int next_coordinate(const GameLib& app, int from, int goal) {
    const int step = step_length(app);
    // The clamp prevents overshooting: with a step of 4, going from 10 to 30 gives 14, but going
    // from 10 to 13 gives 13.
    return from + std::clamp(goal - from, -step, step);
}

/// Moves the airship one step towards the cell where it lands: first sideways, then up or down.
/// Returns false if it is already there.
bool slide_to_landing_cell(GameLib& app) {
    // A goal of 0 means that nothing is left to do on that axis. The goals are references, so
    // clearing them changes `GameLib`.
    constexpr int kReached = 0;
    std::int16_t &goal_x = app.air_ship_obj_x, &goal_y = app.air_ship_obj_y;
    const int num = app.plyIdx;
    const PixelPosition from = position_of(app, num);
    if (goal_x != kReached) {
        const int x = next_coordinate(app, from.x, goal_x);
        if (x != from.x) set_facing(app, num, x < from.x ? facing::left : facing::right);
        set_character_position(app, num, x, from.y);
        // Still on the way sideways, so the vertical part waits. Once x is reached, the same call
        // goes on with y.
        if (x != goal_x) return true;
        goal_x = kReached;
    }
    if (goal_y != kReached) {
        const int y = next_coordinate(app, from.y, goal_y);
        if (y != from.y) set_facing(app, num, y < from.y ? facing::up : facing::down);
        // x is read again because the sideways part may have changed it in this call, which makes
        // `from.x` outdated.
        set_character_position(app, num, app.gchr_x[num], y);
        if (y != goal_y) return true;
        goal_y = kReached;
    }
    return false;
}

void finish_landing(GameLib& app) {
    // The last step may have gone below 0.
    app.air_ship_ofy = 0;
    const Landing landing = airship_oriru_chk(app, LandingSpot::own_position);
    if (landing == Landing::none) {  // it can't land here after all, so it rises again
        app.air_ship_addy = kAscentSpeed;
        return;
    }
    app.air_ship_addy = 0;
    // On land, an event lets the party out and the airship stays behind. At sea nothing is parked,
    // because the airship itself becomes the ship further down.
    if (landing == Landing::land) {
        request_event(app, event_kind::leave_airship);
        park_vehicle(app, Vehicle::airship);
    }
    {
        // The music is chosen as for a party on foot. The block has to end before the ride is set
        // to the ship, or the destructor would overwrite that with the old state.
        const RideOverride walking(app, Ride::none);
        map_bgm_req_set(app);  // the map's own music, not that of the flight
    }
    if (landing == Landing::sea) set(app, saved::vehicle_state, static_cast<int>(Ride::ship));
    CelMoveCntSet(app);
    encounter_init(app);
}

}  // namespace

bool world_flg_ride_map_get(const GameLib& app, Vehicle vehicle) {
    // An entry of -1 means that the vehicle has no flag: it then never counts as parked, and
    // `world_flg_ride_map_set` ignores it.
    const int flag = SYSDAT::world_ride_map_flg_idx_tbl[static_cast<int>(vehicle)];
    return flag != -1 && get(app, saved::save_byte(flag)) != 0;
}

void world_flg_ride_map_set(GameLib& app, Vehicle vehicle, int parked) {
    const int flag = SYSDAT::world_ride_map_flg_idx_tbl[static_cast<int>(vehicle)];
    if (flag != -1) set(app, saved::save_byte(flag), parked);
}

ParkingPlace world_ride_pos_get(const GameLib& app, Vehicle vehicle) {
    const VehicleVariables at = parking_variables(vehicle);
    return {get(app, saved::save16(at.x)), get(app, saved::save16(at.y)),
            get(app, saved::save_byte(at.direction))};
}

void world_ride_pos_set(GameLib& app, Vehicle vehicle, const ParkingPlace& place) {
    const VehicleVariables at = parking_variables(vehicle);
    set(app, saved::save16(at.x), place.x);
    set(app, saved::save16(at.y), place.y);
    set(app, saved::save_byte(at.direction), place.facing);
}

int adjacent_ship(const GameLib& app) {
    constexpr int kMaxDistance = 3 * kCellSize / 2, kSailHeight = 2 * kCellSize;
    if (!on_foot(app) || !world_flg_ride_map_get(app, Vehicle::ship)) return -1;
    const int dx = app.gchr_x[kShipCharacter] - app.gchr_x[app.plyIdx],
              dy = app.gchr_y[kShipCharacter] - app.gchr_y[app.plyIdx];
    // The product is the distance to the ship along the line of sight. Looking right at a ship one
    // cell to the right gives one cell, which passes; a ship straight below gives 0 and fails.
    const Direction direction = direction_of(straight_facing(app.gchr_muki[app.plyIdx]));
    const bool is_facing_ship = dx * direction.x + dy * direction.y > kCellSize / 2;
    // `dy` is positive if the ship is further down than the party. That side allows two cells
    // instead of one and a half, since the party may be standing beside the sail.
    const bool is_near = std::abs(dx) <= kMaxDistance && dy <= kSailHeight && dy >= -kMaxDistance;
    return is_facing_ship && is_near ? kShipCharacter : -1;
}

VehicleAction ship_oriru_chk(GameLib& app) {
    const int num = app.plyIdx;
    const Direction ahead = direction_of(app.gchr_muki[num]);
    const auto [x, y] = position_of(app, num) + kCellSize * ahead;
    app.ship_chk_cancel = 1;  // test the land as for a party on foot
    const bool has_land = land_hit_chk(app, num, x, y, kNoSlide);
    // Reset at once, so that the flag affects this one terrain check only.
    app.ship_chk_cancel = 0;
    const bool is_free = has_land && !blocks_landing(app, chr_hit_chk2(app, num, x, y)) &&
                         !is_shore_blocked(app, x / kCellSize, y / kCellSize);
    if (is_free) return VehicleAction::leave;
    // Going ashore takes precedence: the ship is offered to take off only where the party can't
    // leave it, and only from this point in the story on.
    return has_reached(app, StoryPoint::ship_rises) ? VehicleAction::take_off : VehicleAction::none;
}

Landing airship_oriru_chk(GameLib& app, LandingSpot spot) {
    const int num = app.plyIdx;
    int x = app.gchr_x[num], y = app.gchr_y[num];
    if (spot == LandingSpot::nearest_cell) {
        x = round_down(x + app.gchr_atr_size_x[num] / 2, kCellSize);
        y = round_down(y + app.gchr_atr_size_y[num] / 2, kCellSize);
    }
    const int mx = x / kCellSize, my = y / kCellSize;
    // Applies to all checks up to the end of the function, apart from the flight test nested
    // below.
    const RideOverride walking(app, Ride::none);
    // Ground that can't be walked on isn't ruled out yet. If it can be flown over, open sea gives
    // `sea`, and anything else still has to pass the checks below.
    if (!land_hit_chk(app, num, x, y, kNoSlide)) {
        const RideOverride flying(app, Ride::airship);
        const bool can_fly_over = land_hit_chk(app, num, x, y, kNoSlide);
        if (!can_fly_over) return Landing::none;
        if (IsSeaParts(app, mx, my)) return Landing::sea;
    }
    // Any character or ground event in the way prevents landing on land. `sea` has already been
    // returned without this test.
    if (chr_hit_chk2(app, num, x, y) >= 0 ||
        talk_chk(app, num, x, y, app.gchr_move_muki[num], TalkTarget::ground_events) >= 0)
        return Landing::none;
    constexpr int kNoRange = -1;  // no patterns of the lower layer take precedence
    // The upper layer decides if it has a pattern here, else the base layer does.
    // `has_upper_layer` also serves as index 0 or 1 for the offset and as the layer number.
    const int upper_pattern = getMapExData(app, mx, my, kNoRange, kNoRange);
    const bool has_upper_layer = upper_pattern != -1;
    const int pattern = (has_upper_layer ? upper_pattern : ground_pattern(app, mx, my)) +
                        SYSDAT::map_layer_ptn_ofs_tbl[has_upper_layer];
    return can_land_on_pattern(has_upper_layer, pattern) ? Landing::land : Landing::none;
}

void ship_btn_ctrl(GameLib& app, int ahead) {
    const auto vehicle_action = [&] {
        using enum VehicleAction;
        if (!on_world_map(app)) return none;
        if (in_airship(app)) return can_land(app) ? leave : none;
        // Neither on foot nor in the airship, so the rules of the ship apply.
        if (!on_foot(app)) return ship_oriru_chk(app);
        if (ahead == kAirshipCharacter) return take_off;  // it rises as soon as the party is aboard
        return ahead == kShipCharacter || ahead == kThirdVehicleCharacter ? board : none;
    };
    // `select_btn_typ_get` reads this value to choose the button's icon.
    app.ship_btn_ctrl_typ = static_cast<int>(vehicle_action());
}

void GetOffShipCtrl(GameLib& app) {
    if (on_foot(app)) return board_vehicle(app);
    if (in_airship(app)) return start_landing(app);
    perform_ship_action(app);
}

void changeCharAirShipWorp2Char(GameLib& app) {
    app.air_ship_addy = app.air_ship_ofy = 0;
    world_flg_ride_map_set(app, Vehicle::airship, kParked);
    PixelPosition at = {get(app, saved::map_marker_x), get(app, saved::map_marker_y)};
    // The map marker is the fallback; an entry for the current map replaces it, converted from
    // cells to pixels.
    for (const SYSDAT::AirshipLanding& landing : SYSDAT::air_ship_worp_pos_tbl) {
        if (landing.map == get(app, saved::map))
            at = {landing.cell.x * kCellSize, landing.cell.y * kCellSize};
    }
    // Only the position changes, so the saved facing is read first and written back with it.
    const int facing = world_ride_pos_get(app, Vehicle::airship).facing;
    world_ride_pos_set(app, Vehicle::airship, {at.x, at.y, facing});
    set(app, saved::vehicle_state, static_cast<int>(Ride::none));
    fairy_init(app);
}

bool update_airship(GameLib& app) {
    if (!app.air_ship_addy && !app.air_ship_obj_x && !app.air_ship_obj_y) return false;
    // Sliding comes before any change of height. In the frame in which the goal is reached, the
    // height already changes too.
    if (slide_to_landing_cell(app)) return true;
    app.air_ship_ofy = static_cast<std::int16_t>(app.air_ship_ofy + app.air_ship_addy);
    if (app.air_ship_ofy >= kCruisingHeight) {
        app.air_ship_ofy = kCruisingHeight;
        app.air_ship_addy = 0;
    } else if (app.air_ship_ofy <= 0) {
        // This may set an upward speed again, in which case the next call starts a new ascent from
        // 0.
        finish_landing(app);
    }
    return true;
}

}  // namespace seirinki
