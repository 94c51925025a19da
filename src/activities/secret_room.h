#pragma once

#include <string>

// The secret room sells permanent boosts for star stones. Each boost has several levels, which are
// bought one after another. The player can set a boost to any purchased level, or switch it off.
// All saves share the boosts.

namespace seirinki {
struct GameLib;

/// Starts copying the purchased levels into each save. If the record that all saves share is lost,
/// for example because the player has moved to another computer, loading a save restores the
/// levels.
void secret_room_init(GameLib& app);

int GetHimituLv(const GameLib& app, int boost);     ///< number of purchased levels
int GetHimituValue(const GameLib& app, int boost);  ///< current level, 0 = off
int GetHimituLvMax(int boost);
std::string GetHimituButtonText(const GameLib& app, int boost);

/// Switches a boost to the next purchased level, or from the last one to off.
void SetHimituNum(GameLib& app, int boost);
/// Returns how many more levels the player can buy now.
int GetOpenMax(const GameLib& app, int boost);
/// Buys levels and switches to the highest one. Returns false if the player couldn't pay or the
/// purchase couldn't be stored.
bool SetHimituOpen(GameLib& app, int boost, int level_count);

}  // namespace seirinki
