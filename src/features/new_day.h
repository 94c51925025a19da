#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Gives the bonus of a new day, once for each day on which the game is played: two cards for the
/// roulette and a ticket for the thaw room. Also resets everything that is counted by the day. The
/// last days are remembered, so a clock that is put forward and back brings no bonus twice and
/// doesn't delay later ones. A day begins at midnight in Japan.
void reward_daily_bonus_chk(GameLib& app, std::int64_t utc_milliseconds);

}  // namespace seirinki
