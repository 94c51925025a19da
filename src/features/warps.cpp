#include "features/warps.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "common/travel.h"
#include "data/engine/map_rules.h"
#include "data/engine/world.h"
#include "data/texts/quests.h"
#include "features/quests.h"
#include "field/actors/hits.h"
#include "field/actors/rides.h"
#include "field/actors/vehicles.h"
#include "field/map/mini_map.h"
#include "party/story.h"
#include "render/sprite_tables.h"
#include "say/quests.h"
#include "state/cell.h"
#include "state/game_lib.h"
#include "state/save_map.h"
#include "ui/framework/bridge_data.h"

namespace seirinki {
namespace {

constexpr int kWorld = 0, kFacingDown = 3;
constexpr int kCabin = 43;  ///< number of this place; its number as a warp destination is 42

void go(GameLib& app, int map, int x, int y, int facing) {
    constexpr int kOpensIris = 2;
    app.worpMap = 4 * map;
    arrive_at(app, {x * kCell, y * kCell}, facing, Entry::standing);
    app.fldNum = -1;
    app.worp_name_bk = app.worp_bit_bk = -1;
    set(app, place::warp_kind, kOpensIris);
}

void leave_vehicle(GameLib& app, Vehicle vehicle, Spot cell) {
    const int number = static_cast<int>(vehicle);
    world_flg_ride_map_set(app, number, 1);
    world_ride_pos_set(app, number - 1, 0, cell.x * kCell);
    world_ride_pos_set(app, number - 1, 1, cell.y * kCell);
    world_ride_pos_set(app, number - 1, 2, kFacingDown);
}

/// Puts the party on foot and moves its vehicles close to the destination.
void leave_vehicles(GameLib& app, int destination) {
    const WarpDestination near = SYSDAT::map_escape_tbl[destination];
    const Ride ride = ride_of(app);
    const bool ship = ride == Ride::ship || world_flg_ride_map_get(app, Vehicle::ship);
    // An airship that has landed on the sea counts as a ship until it takes off. Make it an airship
    // again and move it close to the destination, because the party couldn't reach a ship from far
    // inland.
    const bool floats = ship && has_passed(app, Gate::ship_rises);
    if (floats)
        world_flg_ride_map_set(app, static_cast<int>(Vehicle::ship), 0);
    else if (ship)
        leave_vehicle(app, Vehicle::ship, near.ship_jump_pos);
    if (floats || ride >= Ride::airship || world_flg_ride_map_get(app, Vehicle::airship))
        leave_vehicle(app, Vehicle::airship, near.air_ship_jump_pos);
    set(app, place::ride_state, static_cast<int>(Ride::none));
    set(app, place::aboard_airship, 0);
    set(app, place::feature_state, 0);
    set(app, place::feature_kind, 0);
}

/// Returns the distance in cells to the nearest entrance of the cave, tower or shrine that the
/// party is in, or 0 anywhere else.
int way_from_entrance(const GameLib& app) {
    const int map = get(app, place::map);
    const int x = app.gchr_x[app.plyIdx] / kCell, y = app.gchr_y[app.plyIdx] / kCell;
    int nearest = std::numeric_limits<int>::max();
    for (int to = 0; to < SYSDAT::map_escape_tbl.size(); ++to) {
        const auto& [inside, cell, beside, ship, airship] = SYSDAT::map_escape_tbl[to];
        const bool town = SYSDAT::world_point_table[to].Type == 0;
        if (inside != map || town) continue;
        nearest = std::min(nearest, std::abs(cell.x - x) + std::abs(cell.y - y));
    }
    return nearest == std::numeric_limits<int>::max() ? 0 : nearest;
}

/// Whether the map has a glowing ring of light. These rings connect the entrance of a shrine with
/// its end once the party has been there.
bool ring_is_lit(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (app.gchr_image_num[num] == image::light_ring && gchr_chk_life(app, num)) return true;
    }
    return false;
}

}  // namespace

std::string ask_about_warp(const GameLib& app, std::string question) {
    constexpr int kDeep = 30;
    if (way_from_entrance(app) < kDeep) return question;
    question += '\n';
    return question.append(ring_is_lit(app) ? say::back_by_ring : say::back_on_foot);
}

void request_warp(GameLib& app, WarpTo kind, int to) {
    XdGUI::Bridge::SetGuiCommand(app, GCOM::GUICOM_MAPWORP_INI, {to, static_cast<int>(kind)});
}

int RuraMapChgChk(const GameLib& app, int destination) {
    for (const SYSDAT::WarpDetour& rule : SYSDAT::rura_seigen_tbl) {
        if (rule.destination == destination && is_now(app, rule.when)) return rule.instead;
    }
    return -1;
}

void warp_to_place(GameLib& app, int destination) {
    constexpr int kLastTown = 12;
    constexpr int kCorner = 12;  ///< `jump_pos` is relative to this column and row
    const Spot cell = SYSDAT::map_escape_tbl[destination].jump_pos;
    const int before = get(app, place::place_name);
    if (before >= 1 && before <= kLastTown) set(app, place::last_town, before);
    set(app, place::place_name, kWorld);
    leave_vehicles(app, destination);
    go(app, kWorld, cell.x + kCorner, cell.y + kCorner, kFacingDown);
    set(app, place::last_warp, destination + 1);
}

namespace {

/// Whether the story prevents the party from warping to a client on this map.
bool IsSubQuestRuraSeigen(const GameLib& app, int map) {
    return std::ranges::any_of(SYSDAT::sub_quest_rura_seigen_tbl,
                               [&](const SYSDAT::ClientDetour& rule) {
                                   return rule.map == map && is_now(app, rule.when);
                               });
}

}  // namespace

bool IsNotWarpQuest(int row) {
    return Quest::is_daily(row) || QDAT::sub_quest_rura_tbl[row].place < 0;
}

void warp_to_client(GameLib& app, int row) {
    const QuestWarp client = QDAT::sub_quest_rura_tbl[row];
    const int instead = RuraMapChgChk(app, client.place - 1);
    const int destination = instead < 0 ? client.place - 1 : instead;
    const WarpDestination way_in = SYSDAT::map_escape_tbl[destination];
    const bool there = instead < 0 && !IsSubQuestRuraSeigen(app, way_in.map);
    const Spot cell = there ? client.cell : way_in.cell;
    set(app, place::place_name, destination + 1);
    set_map_pos(app, destination + 1);
    leave_vehicles(app, destination);
    go(app, way_in.map, cell.x, cell.y, there ? client.facing : kFacingDown);
    set(app, place::last_warp, destination + 1);
}

bool in_cabin(const GameLib& app) { return get(app, place::place_name) == kCabin; }

void enter_cabin(GameLib& app) {
    constexpr int kLeft = 2;
    const auto leader = app.plyIdx;
    const int x = app.gchr_x[leader] - get(app, place::world_offset_x);
    const int y = app.gchr_y[leader] - get(app, place::world_offset_y);
    set(app, place::stored_x, std::max(0, x / kCell));
    set(app, place::stored_y, std::max(0, y / kCell));
    set(app, place::stored_facing, app.gchr_muki[leader]);
    set(app, place::place_name, kCabin);
    set(app, place::ride_state, static_cast<int>(Ride::none));
    set(app, place::aboard_airship, 1);
    const WarpDestination cabin = SYSDAT::map_escape_tbl[kCabin - 1];
    go(app, cabin.map, cabin.cell.x, cabin.cell.y, kLeft);
}

void leave_cabin(GameLib& app) {
    set(app, place::place_name, kWorld);
    set(app, place::ride_state, static_cast<int>(Ride::airship));
    set(app, place::aboard_airship, 0);
    go(app, kWorld, get(app, place::stored_x), get(app, place::stored_y),
       get(app, place::stored_facing));
}

}  // namespace seirinki
