#pragma once

#include <string>

// The secret room sells lasting boosts for star stones, step by step. Each can be set to any step
// that was bought, or off. All saved games share them.

namespace seirinki {
struct GameLib;

/// Has each saved game remember what was bought, and give back what the record that all share has
/// lost, as it may on the way between two computers.
void secret_room_init(GameLib& app);

int GetHimituLv(const GameLib& app, int boost);     ///< steps bought
int GetHimituValue(const GameLib& app, int boost);  ///< the step in use, 0 for off
int GetHimituLvMax(int boost);
std::string GetHimituButtonText(const GameLib& app, int boost);

/// The next step that was bought, then off.
void SetHimituNum(GameLib& app, int boost);
/// How many steps the purse pays for now.
int GetOpenMax(const GameLib& app, int boost);
/// Buys steps and switches to the last; false when they couldn't be paid or stored.
bool SetHimituOpen(GameLib& app, int boost, int steps);

}  // namespace seirinki
