#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Star stones belong to the player, not to a saved game: they lie in a record of their own, at most
// 99,999. What the device's shop adds goes into that same record, so there is one purse only and
// nothing to bring into line. Callers look into it before they spend.

/// Reads the purse. One that isn't there yet is empty.
void kakin_dat_read(GameLib& app);
int kakin_dat_get(const GameLib& app);

/// Adds stones, or takes them when `num` is below 0. With `save_flg` the purse is stored at once;
/// when that fails it stays as it was and the result is false.
bool kakin_dat_add(GameLib& app, int num, bool save_flg);
bool kakin_dat_set(GameLib& app, int num, bool save_flg);

/// The same, stored at once, or with `req` in the next frame.
void kakin_point_add(GameLib& app, int addPoint, bool req);
/// Adds what was asked for the next frame. Once a frame.
void kakin_point_add_ctrl(GameLib& app);

}  // namespace seirinki
