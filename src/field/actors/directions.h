#pragma once

#include <array>
#include "state/cell_size.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The directions in which a character can look or walk. Characters store these numbers, for
/// example in `gchr_muki`. Keys are a mask of the direction bits in input/keys.h.
namespace facing {
enum : int { right, up, left, down, up_right, up_left, down_left, down_right };
}
inline constexpr std::array<int, 4> kStraightFacings{facing::right, facing::up, facing::left,
                                                     facing::down};
constexpr bool is_facing(int number) {
    return number >= facing::right && number <= facing::down_right;
}
constexpr bool is_diagonal(int facing) { return facing >= facing::up_right; }
/// Returns a straight facing unchanged, and replaces a diagonal one by a straight one beside it.
constexpr int straight_facing(int facing) { return facing & 3; }
/// Returns the straight facing after some quarter turns counter-clockwise.
constexpr int turned_facing(int facing, int quarter_turns) { return (facing + quarter_turns) & 3; }
constexpr int opposite_facing(int facing) { return turned_facing(facing, 2); }

struct Direction {
    int x, y;
    friend constexpr Direction operator*(int distance, Direction direction) {
        return {distance * direction.x, distance * direction.y};
    }
};
/// Returns a step of one pixel in the direction of a facing, or no step for other numbers.
constexpr Direction direction_of(int facing) {
    constexpr Direction directions[8] = {{1, 0},  {0, -1},  {-1, 0}, {0, 1},
                                         {1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    return is_facing(facing) ? directions[facing] : Direction{0, 0};
}

/// Rounds a coordinate towards 0 to a multiple of `unit` pixels.
constexpr int round_down(int value, int unit) { return unit > 0 ? value / unit * unit : 0; }

/// Whether an image has eight facings. All others have four.
constexpr bool IsChrVec8(int image) { return image < 16 && image != 11; }

/// Returns the facing that is `steps` steps counter-clockwise from `facing`.
int GetMukiHokan(const GameLib& app, int num, int facing, int steps);
/// Returns the facing for a move from one position to another. Moves shorter than 13 pixels keep
/// the facing `current`, unless that is -1.
int GetMoveMuki(const GameLib& app, int num, int from_x, int from_y, int to_x, int to_y,
                int current);

/// Returns the facing for a mask of direction keys. If no key is held, returns the direction in
/// which the player keeps walking automatically, or -1.
int key_vect_get(const GameLib& app, std::int64_t keys);
/// Returns the facing from one position to another, without diagonals; horizontal if both distances
/// are equal.
int move_muki_get(int from_x, int from_y, int to_x, int to_y);

// A character looks around in four glances: to one side, ahead, to the other side and ahead again.
int GetFuruMuki(const GameLib& app, int num, int facing, int glance);
constexpr bool IsFuruEnd(int glance) { return glance >= 4; }
bool IsChangeFuruMuki(const GameLib& app, int num);

}  // namespace seirinki
