#pragma once

#include <string>
#include <vector>

#include "data/tables/pastimes.h"

// The thaw room: things thaw out of the ice by the true time of day, one in two hours and six at
// most. What comes next was drawn ahead, so that loading a game brings nothing else.

namespace seirinki {
struct GameLib;

inline constexpr int kMostThawed = 6;

/// Somebody steps in. The first visit starts the clock, and so does one that seems to have started
/// in the future.
void enter_thaw_room(GameLib& app);

int GetSyuusyuuItemValue(const GameLib& app);
/// How far the half day has come, from 0 to 100; 0 while there is nothing to thaw.
int GetSyuusyuuryouPercentage(const GameLib& app);
/// Until it is full, as hours, minutes and seconds: "03:59:07".
std::string GetNokoriJikan(const GameLib& app);

/// Hands over what has thawed and starts anew. What the bag has no room for stays in the ice: then
/// nothing happens, and the list is empty.
std::vector<ItemCount> KaitouStart(GameLib& app);
/// The first thing for which there is no room, or -1.
int thawed_without_room(const GameLib& app);

/// What to tell somebody whose clock was turned back, once each time; the third time closes the
/// room for a while. Empty when nothing happened.
std::string take_clock_warning(GameLib& app);
bool IsHatakeInjusticeLock(const GameLib& app);

}  // namespace seirinki
