#include "activities/warps.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "activities/quest_book.h"
#include "common/travel.h"
#include "data/engine/map_rules.h"
#include "data/engine/world.h"
#include "data/texts/quests.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/map_change.h"
#include "field/actors/vehicles.h"
#include "field/map/mini_map.h"
#include "messages/quests.h"
#include "party/story_points.h"
#include "render/sprite_tables.h"
#include "script/triggers.h"
#include "state/cell_size.h"
#include "state/features.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/framework/bridge_data.h"

namespace seirinki {
namespace {

constexpr int kWorld = 0, kFacingDown = 3;
constexpr int kCabin = 43;  ///< number of this place

/// Places are numbered from 1, and destinations of warps from 0.
constexpr int place_of(int destination) { return destination + 1; }
constexpr int destination_of(int place) { return place - 1; }

void start_map_change(GameLib& app, int map, int x, int y, int facing) {
    constexpr int kFirstPart = 0;
    app.worpMap = map_code(map, kFirstPart);
    set_arrival(app, {x * kCellSize, y * kCellSize}, facing, MapEntry::appear);
    app.fldNum = -1;                          // load the map even if it is the current one
    app.worp_name_bk = app.worp_bit_bk = -1;  // the caller has already set `saved::location`
    set(app, saved::warp_kind, warp_kind::iris);
}

void place_vehicle(GameLib& app, Vehicle vehicle, Position cell) {
    world_flg_ride_map_set(app, vehicle, 1);
    world_ride_pos_set(app, vehicle, {cell.x * kCellSize, cell.y * kCellSize, kFacingDown});
}

/// Puts the party on foot.
void leave_vehicle(GameLib& app) {
    set(app, saved::vehicle_state, static_cast<int>(Ride::none));
    set(app, saved::aboard_airship, 0);
}

/// Prevents an event that has opened the world map from continuing after the warp.
void cancel_requested_feature(GameLib& app) {
    set(app, saved::feature_request_state, feature_state::none);
    set(app, saved::requested_feature, 0);
}

/// Moves the party's vehicles close to the destination.
void park_vehicles(GameLib& app, int destination) {
    const WarpDestination nearby = SYSDAT::map_escape_tbl[destination];
    const Ride ride = current_ride(app);
    const bool ship = ride == Ride::ship || world_flg_ride_map_get(app, Vehicle::ship);
    // An airship that has landed on the sea counts as a ship until it takes off. Make it an airship
    // again and move it close to the destination, because the party couldn't reach a ship from far
    // inland.
    const bool is_floating_airship = ship && has_reached(app, StoryPoint::ship_rises);
    if (is_floating_airship)
        world_flg_ride_map_set(app, Vehicle::ship, 0);
    else if (ship)
        place_vehicle(app, Vehicle::ship, nearby.ship_jump_pos);
    const bool has_airship = is_floating_airship || ride >= Ride::airship ||
                             world_flg_ride_map_get(app, Vehicle::airship);
    if (has_airship) place_vehicle(app, Vehicle::airship, nearby.air_ship_jump_pos);
}

/// Returns the distance in cells to the nearest entrance of the cave, tower or shrine that the
/// party is in, or 0 anywhere else.
int distance_from_entrance(const GameLib& app) {
    const int map = get(app, saved::map);
    const int x = app.gchr_x[app.plyIdx] / kCellSize, y = app.gchr_y[app.plyIdx] / kCellSize;
    constexpr int kNoEntrance = std::numeric_limits<int>::max();
    int nearest = kNoEntrance;
    for (int to = 0; to < SYSDAT::map_escape_tbl.size(); ++to) {
        const WarpDestination entrance = SYSDAT::map_escape_tbl[to];
        const bool is_town = SYSDAT::world_point_table[to].Type == 0;
        if (entrance.map != map || is_town) continue;
        const int distance = std::abs(entrance.cell.x - x) + std::abs(entrance.cell.y - y);
        nearest = std::min(nearest, distance);
    }
    return nearest == kNoEntrance ? 0 : nearest;
}

/// Whether the map has a glowing ring of light. These rings connect the entrance of a shrine with
/// its end once the party has been there.
bool has_light_ring(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (app.gchr_image_num[num] == image::light_ring && gchr_chk_life(app, num)) return true;
    }
    return false;
}

}  // namespace

std::string warp_question(const GameLib& app, std::string question) {
    constexpr int kMinDistanceForHint = 30;
    if (distance_from_entrance(app) < kMinDistanceForHint) return question;
    question += '\n';
    return question.append(has_light_ring(app) ? message::back_by_ring : message::back_on_foot);
}

void request_warp(GameLib& app, WarpTarget kind, int to) {
    XdGUI::Bridge::SetGuiCommand(app, GCOM::GUICOM_MAPWORP_INI, {to, static_cast<int>(kind)});
}

int RuraMapChgChk(const GameLib& app, int destination) {
    for (const SYSDAT::WarpDetour& rule : SYSDAT::rura_seigen_tbl) {
        if (rule.destination == destination && is_in_story_period(app, rule.when))
            return rule.replacement;
    }
    return -1;
}

void warp_to_place(GameLib& app, int destination) {
    constexpr int kLastTown = 12;
    constexpr int kMapOrigin = 12;  ///< `jump_pos` is relative to this column and row
    const Position cell = SYSDAT::map_escape_tbl[destination].jump_pos;
    const int previous_place = get(app, saved::location);
    if (previous_place >= 1 && previous_place <= kLastTown)
        set(app, saved::last_town, previous_place);
    set(app, saved::location, kWorld);
    park_vehicles(app, destination);
    leave_vehicle(app);
    cancel_requested_feature(app);
    start_map_change(app, kWorld, cell.x + kMapOrigin, cell.y + kMapOrigin, kFacingDown);
    set(app, saved::last_warp, place_of(destination));
}

namespace {

/// Whether the story prevents warps to the clients of side quests on this map.
bool IsSubQuestRuraSeigen(const GameLib& app, int map) {
    return std::ranges::any_of(SYSDAT::sub_quest_rura_seigen_tbl,
                               [&](const SYSDAT::ClientDetour& rule) {
                                   return rule.map == map && is_in_story_period(app, rule.when);
                               });
}

}  // namespace

bool IsNotWarpQuest(int row) {
    return Quest::is_daily(row) || QDAT::sub_quest_rura_tbl[row].place < 0;
}

void warp_to_client(GameLib& app, int row) {
    const QuestWarp client = QDAT::sub_quest_rura_tbl[row];
    const int client_destination = destination_of(client.place);
    const int replacement = RuraMapChgChk(app, client_destination);
    const bool is_redirected = replacement >= 0;
    const int destination = is_redirected ? replacement : client_destination;
    const int place = place_of(destination);
    const WarpDestination entrance = SYSDAT::map_escape_tbl[destination];
    // Otherwise the party arrives at the entrance of the map.
    const bool arrives_at_client = !is_redirected && !IsSubQuestRuraSeigen(app, entrance.map);
    const Position cell = arrives_at_client ? client.cell : entrance.cell;
    const int facing = arrives_at_client ? client.facing : kFacingDown;
    set(app, saved::location, place);
    set_map_pos(app, place);
    park_vehicles(app, destination);
    leave_vehicle(app);
    cancel_requested_feature(app);
    start_map_change(app, entrance.map, cell.x, cell.y, facing);
    set(app, saved::last_warp, place);
}

bool is_in_cabin(const GameLib& app) { return get(app, saved::location) == kCabin; }

void enter_cabin(GameLib& app) {
    constexpr int kFacingLeft = 2;
    const auto leader = app.plyIdx;
    const int x = app.gchr_x[leader] - get(app, saved::world_offset_x);
    const int y = app.gchr_y[leader] - get(app, saved::world_offset_y);
    set(app, saved::stored_x, std::max(0, x / kCellSize));
    set(app, saved::stored_y, std::max(0, y / kCellSize));
    set(app, saved::stored_facing, app.gchr_muki[leader]);
    set(app, saved::location, kCabin);
    set(app, saved::vehicle_state, static_cast<int>(Ride::none));
    set(app, saved::aboard_airship, 1);
    const WarpDestination cabin = SYSDAT::map_escape_tbl[destination_of(kCabin)];
    start_map_change(app, cabin.map, cabin.cell.x, cabin.cell.y, kFacingLeft);
}

void leave_cabin(GameLib& app) {
    set(app, saved::location, kWorld);
    set(app, saved::vehicle_state, static_cast<int>(Ride::airship));
    set(app, saved::aboard_airship, 0);
    start_map_change(app, kWorld, get(app, saved::stored_x), get(app, saved::stored_y),
                     get(app, saved::stored_facing));
}

}  // namespace seirinki
