#pragma once

#include <string>

// The secret room sells lasting boosts for star stones, step by step. Each can be set to any step
// that was bought, or off. All saved games share them.

namespace seirinki {
struct GameLib;

/// Lets each saved game remember the steps that were bought. When the record that all saved games
/// share has lost them, as can happen on the way to another computer, loading a game restores them.
void secret_room_init(GameLib& app);

int GetHimituLv(const GameLib& app, int boost);     ///< steps bought
int GetHimituValue(const GameLib& app, int boost);  ///< the step in use, 0 for off
int GetHimituLvMax(int boost);
std::string GetHimituButtonText(const GameLib& app, int boost);

/// Switches a boost to the next step that was bought, and from the last one to off.
void SetHimituNum(GameLib& app, int boost);
/// How many more steps the player can pay for now.
int GetOpenMax(const GameLib& app, int boost);
/// Buys steps and switches to the last; false when they couldn't be paid or stored.
bool SetHimituOpen(GameLib& app, int boost, int steps);

}  // namespace seirinki
