#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Once for each day on which one plays: two cards for the roulette, a ticket for the thaw room,
/// and what counts for a day begins anew. The days that were counted are remembered, so a clock
/// that is put forward and back brings nothing twice, and doesn't keep later days waiting. A day
/// begins at midnight in Japan.
void reward_daily_bonus_chk(GameLib& app, std::int64_t utc_milliseconds);

}  // namespace seirinki
