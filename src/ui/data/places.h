#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

namespace XdGUI::Bridge::Menu {

// Warping from the world map.

enum class Warp : int { aboard_airship = -2, suspended = -1, allowed = 1 };
Warp WarpUseLevel(const GameLib& app);
/// Why not, or nothing.
std::string_view GetMapWorpErrMsg(const GameLib& app);
/// Whether the story still locks a destination, and what to say then.
bool IsTeniLockMap(const GameLib& app, int mapID);
std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID);

}  // namespace XdGUI::Bridge::Menu
}  // namespace seirinki
