/*
 * Turns the saved state and the constant tables into the rows and marks of the world map, and
 * decides whether a warp is possible. `GetWorldMapPlace` filters the table of rows by the open
 * warp points, and `world_marks` takes its town and dungeon marks from that list, so a closed
 * destination gets neither a row nor such a mark. Warping has two separate checks: `ChkUseMapWorp`
 * looks at the party's situation, `IsTeniLockMap` at a single destination. The functions only read
 * the state, so call them again after it changes.
 */
#include "features/world_map.h"

#include <algorithm>

#include "data/engine/world.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"
#include "features/sub_quests.h"
#include "features/warps.h"
#include "field/actors/vehicles.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/story.h"
#include "say/quests.h"
#include "state/cell.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTowns = -1;
constexpr int kCastleTown = 10, kWestLaboratory = 12;  // destination numbers

// A shrine calls while its variable is from 0 to `limit` - 1. With a limit of 3, the values 0, 1
// and 2 count, but 3 and negative values don't.
bool shrine_calls(const GameLib& app, const ShrineMark& shrine) {
    const int state = get(app, place::save16(shrine.variable));
    return get(app, place::temple_marks_shown) == 1 && state >= 0 && state < shrine.limit;
}

bool has_request(const GameLib& app, int destination) {
    for (int number = 0; number < QDAT::warp_quest_tbl.size(); ++number)
        if (has_request(app, number, destination)) return true;
    return false;
}

WorldPlace heading(int group) {
    constexpr int kTownIcon = 63, kDungeonIcon = 67;
    if (group == kTowns) return {group, "町・村", kTownIcon};
    return {group, "ダンジョン", kDungeonIcon};
}

// `destination` indexes two tables, so it must be the number of a real destination, never that of
// a heading.
WorldPlace place_at(const GameLib& app, int destination) {
    const bool shrine = std::ranges::any_of(
        SYSDAT::mokutekiChkHensuuTbl2,
        [&](const ShrineMark& one) { return one.point == destination && shrine_calls(app, one); });
    return {destination, std::string(MSTR::mini_map_str[destination]),
            SYSDAT::world_point_table[destination].ListIcon,
            shrine || get(app, place::next_destination) == destination,
            has_request(app, destination)};
}

// The table already holds cells, so unlike the positions of vehicles and the party, these aren't
// divided by `kCell`.
void add_point(std::vector<WorldMark>& marks, WorldMark::Kind kind, int destination) {
    const WorldPointData point = SYSDAT::world_point_table[destination];
    marks.push_back({kind, point.PosX, point.PosY});
}

}  // namespace

std::vector<WorldPlace> GetWorldMapPlace(const GameLib& app) {
    std::vector<WorldPlace> places;
    for (const int row : SYSDAT::mini_map_draw_narabi_tbl) {
        if (row >= 0 && !get(app, place::open_warp_points[row])) continue;
        // A heading is added before it is known whether its group has an open place, and removed
        // when the next heading follows it directly. For the rows -1, 3, -2, 5 with only 5 open,
        // -2 replaces -1 and the list becomes -2, 5.
        if (row < 0 && !places.empty() && places.back().heading()) places.pop_back();
        places.push_back(row < 0 ? heading(row) : place_at(app, row));
    }
    // The last group has no heading after it, so its empty heading is removed here. `back()` needs
    // a row, which a heading in the table guarantees: the loop only removes one to add another.
    if (places.back().heading()) places.pop_back();
    return places;
}

std::vector<WorldMark> world_marks(const GameLib& app) {
    std::vector<WorldMark> marks;
    for (const WorldPlace& place : GetWorldMapPlace(app)) {
        // A heading's negative number must not reach the table lookups below.
        if (place.heading()) continue;
        const bool town = SYSDAT::world_point_table[place.destination].Type == 0;
        add_point(marks, town ? WorldMark::town : WorldMark::dungeon, place.destination);
        if (place.quest) add_point(marks, WorldMark::quest, place.destination);
    }
    // Goal marks don't depend on the list, so they also appear at destinations that aren't open
    // yet.
    for (const ShrineMark& shrine : SYSDAT::mokutekiChkHensuuTbl2) {
        if (shrine_calls(app, shrine)) add_point(marks, WorldMark::goal, shrine.point);
    }
    const int ride = get(app, place::ride_state);
    for (const auto& [kind, vehicle] : {std::pair{WorldMark::ship, Vehicle::ship},
                                        std::pair{WorldMark::airship, Vehicle::airship}}) {
        const int number = static_cast<int>(vehicle);
        if (ride == number || !world_flg_ride_map_get(app, vehicle)) continue;
        // Vehicle numbers start at 1 here, but the saved positions at 0.
        marks.push_back({kind, world_ride_pos_get(app, number - 1, 0) / kCell,
                         world_ride_pos_get(app, number - 1, 1) / kCell});
    }
    const int goal = get(app, place::next_destination);
    if (goal >= 0 && goal < SYSDAT::world_point_table.size())
        add_point(marks, WorldMark::goal, goal);
    const int x = get(app, place::map_marker_x), y = get(app, place::map_marker_y);
    // The sign is tested before the division, because -1 / `kCell` would be rounded to 0 and look
    // like a valid cell.
    if (x >= 0 && y >= 0) marks.push_back({WorldMark::party, x / kCell, y / kCell});
    return marks;
}

namespace {

/// Returns why the party currently can't warp. The character タミー performs the warp, so she has
/// to be in the party, to be rested and to have learned it.
std::string why_suspended(const GameLib& app) {
    constexpr int kTammy = 1, kEscape = 0, kLearned = 120, kWatchPost = 1, kSpent = 150;
    if (get(app, place::story_progress[kEscape]) < kLearned) return say::warps_open_later;
    // This stage needs exactly the value 150, whereas the test above accepts any progress from
    // 120.
    if (get(app, place::story_progress[kWatchPost]) == kSpent)
        return say::no_warp_while_spent(get_chr_name(app, kTammy));
    if (hen_narabi_idx_get(app, kTammy) < 0) return say::no_warp_without(get_chr_name(app, kTammy));
    return say::no_warp_for_now;
}

}  // namespace

// The order sets the priority: a locked warp inside the cabin is reported as suspended, not as
// aboard the airship.
Warp ChkUseMapWorp(const GameLib& app) {
    if (get(app, place::warp_locked)) return Warp::suspended;
    if (IsNowMapRuraLock(app)) return Warp::shut_in;
    return in_cabin(app) ? Warp::aboard_airship : Warp::allowed;
}

std::string GetMapWorpErrMsg(const GameLib& app) {
    switch (ChkUseMapWorp(app)) {
        case Warp::suspended:
            return why_suspended(app);
        case Warp::shut_in:
            return say::no_warp_from_here;
        case Warp::aboard_airship:
            return say::no_warp_from_airship;
        case Warp::allowed:
            break;
    }
    return "";
}

bool IsTeniLockMap(const GameLib& app, int mapID) {
    if (mapID == kCastleTown) return !has_passed(app, Gate::castle_town);
    return mapID == kWestLaboratory && !has_passed(app, Gate::west_laboratory);
}

// For a destination that the story doesn't lock, this returns a general refusal, not an empty
// text. An empty result therefore can't be used as a test for the lock.
std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID) {
    if (!IsTeniLockMap(app, mapID)) return say::no_warp_there_now;
    return mapID == kCastleTown ? say::no_warp_to_castle_town : say::no_warp_to_institute;
}

}  // namespace seirinki
