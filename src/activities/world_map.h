#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// The contents of the world map screen: the places to which the party can warp, and the markers on
// the map.

/// A row in the list next to the map: a place, or the heading above a group of places.
struct WorldMapRow {
    int destination = 0;  ///< below 0 = heading
    std::string name;
    int icon = 0;            ///< number of the icon in the image set_011
    bool is_goal = false;    ///< the place or its shrine is the next goal of the story
    bool has_quest = false;  ///< a character in this place has a request

    bool is_heading() const { return destination < 0; }
};
/// Returns the rows of the list: first towns, then dungeons. A group has no heading if all its
/// places are locked.
std::vector<WorldMapRow> GetWorldMapPlace(const GameLib& app);

/// A marker on the map. Its position is in cells.
struct MapMarker {
    enum Kind { town, dungeon, quest, ship, airship, goal, party } kind;
    int x, y;
};
/// Returns all markers, in the order in which they are drawn.
std::vector<MapMarker> map_markers(const GameLib& app);

/// Whether the party can warp now, and if not, the reason.
enum class WarpStatus : int {
    aboard_airship = -2,
    unavailable = -1,
    blocked_here = 0,
    allowed = 1
};
WarpStatus ChkUseMapWorp(const GameLib& app);
/// Returns the text that explains why the party can't warp, or an empty text if it can.
std::string GetMapWorpErrMsg(const GameLib& app);
/// Return whether the story still locks a destination, and the message that explains it.
bool IsTeniLockMap(const GameLib& app, int mapID);
std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID);

}  // namespace seirinki
