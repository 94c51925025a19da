#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// What the screen with the world map shows: the places that the party can warp to, and the marks on
// the picture.

/// A row of the list beside the map: a place, or the heading above a group of places.
struct WorldPlace {
    int destination = 0;  ///< below 0 for a heading
    std::string name;
    int icon = 0;        ///< pattern of set_011
    bool goal = false;   ///< the story leads there, or to its shrine
    bool quest = false;  ///< somebody there has a request

    bool heading() const { return destination < 0; }
};
/// The rows of the list: towns first, then dungeons. A group without an open place has no heading.
std::vector<WorldPlace> GetWorldMapPlace(const GameLib& app);

/// A mark on the picture. Its position is in cells.
struct WorldMark {
    enum Kind { town, dungeon, quest, ship, airship, goal, party } kind;
    int x, y;
};
/// All marks, in the order in which they are drawn.
std::vector<WorldMark> world_marks(const GameLib& app);

/// Whether the party can warp at all now, and if not, why.
enum class Warp : int { aboard_airship = -2, suspended = -1, shut_in = 0, allowed = 1 };
Warp ChkUseMapWorp(const GameLib& app);
/// The text that tells the player why the party can't warp; empty when it can.
std::string GetMapWorpErrMsg(const GameLib& app);
/// Whether the story still locks a destination, and what to say then.
bool IsTeniLockMap(const GameLib& app, int mapID);
std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID);

}  // namespace seirinki
