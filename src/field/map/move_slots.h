#pragma once

namespace seirinki {
struct GameLib;

// Who moves as a script says holds one of 32 slots with the steps of the way. Numbers from 230 on
// are no people: they move the view.

inline constexpr int kFirstView = 230, kCellView = 231, kEventView = 232;

/// The slot of somebody, or -1. With `in_range` also one that moves a whole range of people.
int move_chr_chk(GameLib& app, int num, bool in_range = false);
/// The same, and takes a free slot if there is none yet; -1 when all are taken. The slot also moves
/// everybody up to `last`, unless that is -1.
int move_chr_make_idx_get(GameLib& app, int num, int last);
/// Ends the way of somebody.
void move_chr_kill(GameLib& app, int num);
/// Ends all ways; for every map.
void move_chr_init(GameLib& app);

}  // namespace seirinki
