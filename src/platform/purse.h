#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Star stones belong to the player, not to a saved game: they lie in a record of their own. What
// the device's shop adds goes into that same record, so there is one purse only and nothing to
// bring into line. Callers look into it before they spend.

inline constexpr int kMostStones = 99'999;

/// Reads the purse. One that isn't there yet is empty.
void kakin_dat_read(GameLib& app);
int kakin_dat_get(const GameLib& app);

/// One small bag a day, half of a draw. It waits until it is taken, but two never
/// wait; a day counts when the title has seen it (`reward_daily_bonus_chk`). Which day's bag was
/// taken last lies in the purse itself, so there is never one without the other.
inline constexpr int kStonesOfABag = 50;
bool bag_waits(const GameLib& app);
/// False when it could not be stored; then it still waits.
bool take_bag(GameLib& app);

/// Adds stones, or takes them when `num` is below 0. With `save_flg` the purse is stored at once;
/// when that fails it stays as it was and the result is false.
bool kakin_dat_add(GameLib& app, int num, bool save_flg);
bool kakin_dat_set(GameLib& app, int num, bool save_flg);

/// The same, stored at once, or with `req` in the next frame. Nobody calls it yet.
void kakin_point_add(GameLib& app, int addPoint, bool req);
/// Adds what was asked for the next frame. Once a frame.
void kakin_point_add_ctrl(GameLib& app);

}  // namespace seirinki
