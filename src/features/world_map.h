#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

// What the map of the world knows: the places that the party can reach at once, and what lies
// where.

/// A row of its list: a place, or the heading above some.
struct WorldPlace {
    int destination = 0;  ///< below 0 for a heading
    std::string name;
    int icon = 0;        ///< pattern of set_011
    bool goal = false;   ///< the story leads there, or to its shrine
    bool quest = false;  ///< somebody there has a request

    bool heading() const { return destination < 0; }
};
/// Towns first, then dungeons; what has no open place has no heading either.
std::vector<WorldPlace> GetWorldMapPlace(const GameLib& app);

/// Something on the picture, by cells.
struct WorldMark {
    enum Kind { town, dungeon, quest, ship, airship, goal, party } kind;
    int x, y;
};
/// In the order in which they are painted.
std::vector<WorldMark> world_marks(const GameLib& app);

/// Whether the party can warp now, wherever to.
enum class Warp : int { aboard_airship = -2, suspended = -1, shut_in = 0, allowed = 1 };
Warp ChkUseMapWorp(const GameLib& app);
/// Why not, or nothing.
std::string GetMapWorpErrMsg(const GameLib& app);
/// Whether the story still locks a destination, and what to say then.
bool IsTeniLockMap(const GameLib& app, int mapID);
std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID);

}  // namespace seirinki
