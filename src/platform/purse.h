#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Star stones belong to the player and not to a save, so they have a record of their own, the
// purse. Stones from the device's shop are stored there too, so there is nothing to synchronise.
// Callers check that there are enough stones before they spend any.

inline constexpr int kMaxStones = 99'999;

/// Reads the purse. It is empty if it doesn't exist yet.
void kakin_dat_read(GameLib& app);
int kakin_dat_get(const GameLib& app);

/// The shop offers a free bag of star stones every day, worth half the price of a lottery draw. It
/// waits until the player takes it, but there is never more than one. A new day starts when the
/// title screen detects it (`reward_daily_bonus_chk`). The record of the purse also contains the
/// day of the last bag taken, so that this day and the stones are always stored together.
inline constexpr int kStonesPerDailyBag = 50;
bool is_daily_bag_available(const GameLib& app);
/// Takes the daily bag. Returns false if no bag is available or the purse could not be stored. In
/// the second case, the bag stays available.
bool take_daily_bag(GameLib& app);

/// The values for `save_flg` below. With `kStoreLater`, the caller stores the purse, usually
/// together with other records.
inline constexpr bool kStoreNow = true, kStoreLater = false;
/// Adds stones, or removes them if `num` is negative. With `kStoreNow`, stores the purse. If that
/// fails, the purse stays unchanged and the result is false.
bool kakin_dat_add(GameLib& app, int num, bool save_flg);
bool kakin_dat_set(GameLib& app, int num, bool save_flg);

/// Like `kakin_dat_add`, but always stores the purse: immediately, or with `req` in the next frame.
/// Not called yet.
void kakin_point_add(GameLib& app, int addPoint, bool req);
/// Adds the stones that `kakin_point_add` has requested for this frame. Call once per frame.
void kakin_point_add_ctrl(GameLib& app);

}  // namespace seirinki
