#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Gives the daily bonus, once for each day on which the game is played: two cards for the roulette
/// and a ticket for the thaw room. Also resets everything that is counted per day. The game
/// remembers the last days, so changing the clock forward and back gives no second bonus and
/// doesn't delay later ones. A day starts at midnight in Japan.
void reward_daily_bonus_chk(GameLib& app, std::int64_t utc_milliseconds);

}  // namespace seirinki
