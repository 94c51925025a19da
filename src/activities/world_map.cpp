/*
 * Builds the list and the markers of the world map screen from the saved state and constant
 * tables, and decides whether a warp is refused and with which text. `GetWorldMapPlace` turns the
 * display table into rows, and `map_markers` reuses these rows before it adds goals, vehicles and
 * the party. `GetMapWorpErrMsg` derives its text from `ChkUseMapWorp`, as `GetTeniLockMapMsg` does
 * from `IsTeniLockMap` for a single destination. Nothing is kept between calls, so the results
 * have to be fetched again after the state changes.
 */
#include "activities/world_map.h"

#include <algorithm>

#include "activities/sub_quests.h"
#include "activities/warps.h"
#include "data/engine/world.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"
#include "field/actors/vehicles.h"
#include "messages/quests.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "state/cell_size.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTownsHeading = -1;
constexpr int kCastleTown = 10, kWestLaboratory = 12;  // destination numbers

// A shrine counts as a goal while its variable is at least 0 and below its limit: with a limit of
// 3, the values 0, 1 and 2 count, but -1 and 3 don't.
bool is_shrine_goal(const GameLib& app, const ShrineMark& shrine) {
    const int state = get(app, saved::save16(shrine.variable));
    return get(app, saved::temple_markers_visible) == 1 && state >= 0 && state < shrine.limit;
}

bool has_request(const GameLib& app, int destination) {
    for (int number = 0; number < QDAT::warp_quest_tbl.size(); ++number)
        if (has_request(app, number, destination)) return true;
    return false;
}

WorldMapRow group_heading(int group) {
    constexpr int kTownIcon = 63, kDungeonIcon = 67;
    if (group == kTownsHeading) return {group, "町・村", kTownIcon};
    return {group, "ダンジョン", kDungeonIcon};
}

// `destination` is used as an index without a check, so headings must not get here.
WorldMapRow destination_row(const GameLib& app, int destination) {
    const bool has_shrine_goal =
        std::ranges::any_of(SYSDAT::mokutekiChkHensuuTbl2, [&](const ShrineMark& shrine_mark) {
            return shrine_mark.point == destination && is_shrine_goal(app, shrine_mark);
        });
    return {.destination = destination,
            .name = std::string(MSTR::mini_map_str[destination]),
            .icon = SYSDAT::world_point_table[destination].ListIcon,
            .is_goal = has_shrine_goal || get(app, saved::next_destination) == destination,
            .has_quest = has_request(app, destination)};
}

// The table positions are already in cells, unlike the saved positions of vehicles and the party,
// which have to be divided by `kCellSize`.
void add_marker(std::vector<MapMarker>& markers, MapMarker::Kind kind, int destination) {
    const WorldPointData point = SYSDAT::world_point_table[destination];
    markers.push_back({kind, point.PosX, point.PosY});
}

/// Adds markers for the vehicles that the party has left somewhere.
void add_vehicle_markers(const GameLib& app, std::vector<MapMarker>& markers) {
    const int ride = get(app, saved::vehicle_state);
    for (const auto& [kind, vehicle] : {std::pair{MapMarker::ship, Vehicle::ship},
                                        std::pair{MapMarker::airship, Vehicle::airship}}) {
        // A vehicle that the party is riding now isn't parked, so it gets no marker.
        if (ride == static_cast<int>(vehicle) || !world_flg_ride_map_get(app, vehicle)) continue;
        const ParkingPlace place = world_ride_pos_get(app, vehicle);
        markers.push_back({kind, place.x / kCellSize, place.y / kCellSize});
    }
}

}  // namespace

std::vector<WorldMapRow> GetWorldMapPlace(const GameLib& app) {
    std::vector<WorldMapRow> places;
    // A heading at the end of the list has no places below it. This has to run before each new
    // heading and once after the loop, for the last group.
    const auto remove_empty_group = [&] {
        if (!places.empty() && places.back().is_heading()) places.pop_back();
    };
    // The table mixes headings (negative) and destinations, and its order is the order of the
    // rows.
    for (const int row : SYSDAT::mini_map_draw_narabi_tbl) {
        const bool is_heading = row < 0;
        if (is_heading) {
            remove_empty_group();
            places.push_back(group_heading(row));
        } else if (get(app, saved::open_warp_points[row])) {
            places.push_back(destination_row(app, row));
        }
    }
    remove_empty_group();
    return places;
}

std::vector<MapMarker> map_markers(const GameLib& app) {
    std::vector<MapMarker> markers;
    for (const WorldMapRow& place : GetWorldMapPlace(app)) {
        if (place.is_heading()) continue;
        const bool town = SYSDAT::world_point_table[place.destination].Type == 0;
        add_marker(markers, town ? MapMarker::town : MapMarker::dungeon, place.destination);
        if (place.has_quest) add_marker(markers, MapMarker::quest, place.destination);
    }
    // Goals don't depend on `open_warp_points`, so a place that is still missing from the list can
    // already have a goal marker. If it is also `next_destination`, it gets a second one at the
    // same position.
    for (const ShrineMark& shrine : SYSDAT::mokutekiChkHensuuTbl2) {
        if (is_shrine_goal(app, shrine)) add_marker(markers, MapMarker::goal, shrine.point);
    }
    add_vehicle_markers(app, markers);
    const int goal = get(app, saved::next_destination);
    // The saved value can lie outside the table, for example below 0, and then there is no such
    // goal.
    if (goal >= 0 && goal < SYSDAT::world_point_table.size())
        add_marker(markers, MapMarker::goal, goal);
    const int x = get(app, saved::map_marker_x), y = get(app, saved::map_marker_y);
    // The sign has to be checked before the division, which rounds toward zero and could turn a
    // small negative value into cell 0.
    if (x >= 0 && y >= 0) markers.push_back({MapMarker::party, x / kCellSize, y / kCellSize});
    return markers;
}

namespace {

/// Returns why the party currently can't warp. The character タミー performs the warp, so she has
/// to be in the party, to be rested and to have learned it.
std::string unavailable_reason(const GameLib& app) {
    constexpr int kTammy = 1, kEscape = 0, kLearned = 120, kWatchPost = 1, kExhausted = 150;
    // The first reason that applies wins, so the order matters: an exhausted タミー is reported even
    // if she is also absent.
    if (get(app, saved::story_progress[kEscape]) < kLearned) return message::warps_open_later;
    if (get(app, saved::story_progress[kWatchPost]) == kExhausted)
        return message::no_warp_while_spent(get_chr_name(app, kTammy));
    if (hen_narabi_idx_get(app, kTammy) < 0)
        return message::no_warp_without(get_chr_name(app, kTammy));
    return message::no_warp_for_now;
}

}  // namespace

WarpStatus ChkUseMapWorp(const GameLib& app) {
    // The general lock comes before the check of the current map, and the cabin is last, so only
    // the first obstacle is reported.
    if (get(app, saved::warp_locked)) return WarpStatus::unavailable;
    if (IsNowMapRuraLock(app)) return WarpStatus::blocked_here;
    return is_in_cabin(app) ? WarpStatus::aboard_airship : WarpStatus::allowed;
}

std::string GetMapWorpErrMsg(const GameLib& app) {
    switch (ChkUseMapWorp(app)) {
        case WarpStatus::unavailable:
            return unavailable_reason(app);
        case WarpStatus::blocked_here:
            return message::no_warp_from_here;
        case WarpStatus::aboard_airship:
            return message::no_warp_from_airship;
        case WarpStatus::allowed:
            break;
    }
    return "";
}

bool IsTeniLockMap(const GameLib& app, int mapID) {
    if (mapID == kCastleTown) return !has_reached(app, StoryPoint::castle_town);
    return mapID == kWestLaboratory && !has_reached(app, StoryPoint::west_laboratory);
}

std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID) {
    // After this check, `mapID` can only be one of the two lockable destinations, so a single
    // comparison is enough below.
    if (!IsTeniLockMap(app, mapID)) return message::no_warp_there_now;
    return mapID == kCastleTown ? message::no_warp_to_castle_town : message::no_warp_to_institute;
}

}  // namespace seirinki
