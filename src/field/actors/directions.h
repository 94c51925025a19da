#pragma once

#include "state/cell.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Eight facings: 0 right, 1 up, 2 left, 3 down, 4 up-right, 5 up-left, 6 down-left, 7 down-right.
// Keys make a mask of the direction bits in input/keys.h.

struct Step {
    int x, y;
};
/// One dot towards a facing; none for other numbers.
constexpr Step step_towards(int facing) {
    constexpr Step steps[8] = {{1, 0},  {0, -1},  {-1, 0}, {0, 1},
                               {1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    return facing >= 0 && facing < 8 ? steps[facing] : Step{0, 0};
}

/// A coordinate on a grid of `unit` dots, towards 0.
constexpr int on_grid(int at, int unit) { return unit > 0 ? at / unit * unit : 0; }

/// Whether a picture of a character has eight sides; others have four.
constexpr bool IsChrVec8(int image) { return image < 16 && image != 11; }

/// The facing `add` steps around from `facing`, counter-clockwise.
int GetMukiHokan(const GameLib& app, int num, int facing, int add);
/// The facing for a way from one place to another; `now` for ways below 13 dots, unless it is -1.
int GetMoveMuki(const GameLib& app, int num, int from_x, int from_y, int to_x, int to_y, int now);

/// The facing that a mask of direction keys means; without one, the direction that is remembered
/// for walking on, or -1.
int key_vect_get(const GameLib& app, std::int64_t keys);
/// The straight facing from one place to another; horizontal when both ways are equal.
int move_muki_get(int from_x, int from_y, int to_x, int to_y);

// Looking around: four glances from a facing.
int GetFuruMuki(const GameLib& app, int num, int facing, int glance);
constexpr bool IsFuruEnd(int glance) { return glance >= 4; }
bool IsChangeFuruMuki(const GameLib& app, int num);

}  // namespace seirinki
