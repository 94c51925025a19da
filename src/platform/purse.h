#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Star stones belong to the player, not to a saved game, so they have a record of their own. Stones
// from the device's shop go into the same record: there is only one purse, and nothing to keep in
// step. Callers check that there are enough stones before they spend any.

inline constexpr int kMostStones = 99'999;

/// Reads the purse. One that isn't there yet is empty.
void kakin_dat_read(GameLib& app);
int kakin_dat_get(const GameLib& app);

/// The shop has a free bag of star stones every day, half the price of a draw. It waits until the
/// player takes it, but there are never two at a time. A new day begins when the title screen
/// notices it (`reward_daily_bonus_chk`). The purse's record also holds the day of the last bag
/// taken, so that this day and the stones are always stored together.
inline constexpr int kStonesOfABag = 50;
bool bag_waits(const GameLib& app);
/// Takes the bag of the day. False when the purse could not be stored; the bag still waits then.
bool take_bag(GameLib& app);

/// Adds stones, or takes them when `num` is below 0. With `save_flg` the purse is stored at once;
/// when that fails it stays as it was and the result is false.
bool kakin_dat_add(GameLib& app, int num, bool save_flg);
bool kakin_dat_set(GameLib& app, int num, bool save_flg);

/// The same, stored at once, or with `req` in the next frame. Nobody calls it yet.
void kakin_point_add(GameLib& app, int addPoint, bool req);
/// Adds the stones that `kakin_point_add` was to add in this frame. Called once a frame.
void kakin_point_add_ctrl(GameLib& app);

}  // namespace seirinki
