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
/// One dot in the direction of a facing; no move for other numbers.
constexpr Step step_towards(int facing) {
    constexpr Step steps[8] = {{1, 0},  {0, -1},  {-1, 0}, {0, 1},
                               {1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    return facing >= 0 && facing < 8 ? steps[facing] : Step{0, 0};
}

/// Rounds a coordinate towards 0 to a grid of `unit` dots.
constexpr int on_grid(int at, int unit) { return unit > 0 ? at / unit * unit : 0; }

/// Whether a character's picture has eight facings; the others have four.
constexpr bool IsChrVec8(int image) { return image < 16 && image != 11; }

/// The facing `add` steps around from `facing`, counter-clockwise.
int GetMukiHokan(const GameLib& app, int num, int facing, int add);
/// The facing for a move from one place to another. Moves shorter than 13 dots keep the facing
/// `now`, unless that is -1.
int GetMoveMuki(const GameLib& app, int num, int from_x, int from_y, int to_x, int to_y, int now);

/// The facing for a mask of direction keys. Without any, the direction in which the player keeps
/// walking by itself, or -1.
int key_vect_get(const GameLib& app, std::int64_t keys);
/// The facing from one place to another, without diagonals; horizontal if both distances are equal.
int move_muki_get(int from_x, int from_y, int to_x, int to_y);

// Looking around takes four glances: to one side, ahead, to the other side and ahead again.
int GetFuruMuki(const GameLib& app, int num, int facing, int glance);
constexpr bool IsFuruEnd(int glance) { return glance >= 4; }
bool IsChangeFuruMuki(const GameLib& app, int num);

}  // namespace seirinki
