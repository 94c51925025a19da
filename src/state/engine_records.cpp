/*
 * Derives a rail's pixel ends, length, keys and directions from its two end cells when the rail is
 * constructed.
 */
#include "state/engine_records.h"

#include <cmath>

#include "state/cell_size.h"

namespace seirinki {
namespace {

constexpr int64_t kUpKey = 1, kDownKey = 8, kRightKey = 64, kLeftKey = 128;

/// Returns the direction of a step (see `field/actors/directions.h`) from the signs of its x and y;
/// y grows downwards.
int facing_of(int x, int y) {
    // Rows are y = -1, 0, 1 and columns x = -1, 0, 1: a step right (1, 0) gives 0, no step gives
    // -1.
    constexpr int kFacings[3][3] = {{5, 1, 4}, {2, -1, 0}, {6, 3, 7}};
    return kFacings[y + 1][x + 1];
}

int sign(int value) { return (value > 0) - (value < 0); }

int64_t keys_of(int x, int y) {
    int64_t keys = 0;
    if (x > 0) keys |= kRightKey;
    if (x < 0) keys |= kLeftKey;
    if (y > 0) keys |= kDownKey;
    if (y < 0) keys |= kUpKey;
    return keys;
}

}  // namespace

// `dist` must stay declared after `src` and `dst`, because members are initialised in declaration
// order.
RailMoveData::RailMoveData(int number, int from_x, int from_y, int to_x, int to_y)
    : num(number),
      mapX(from_x),
      mapY(from_y),
      dstX(to_x),
      dstY(to_y),
      src(from_x * kCellSize, from_y * kCellSize),
      dst(to_x * kCellSize, to_y * kCellSize),
      dist(std::hypot(dst.x - src.x, dst.y - src.y)) {
    const int x = sign(to_x - from_x), y = sign(to_y - from_y);
    keyF = keys_of(x, y);
    // For a rail going right and up, `keyF` is 64 | 1 = 65 and `keyB` 128 | 8 = 136.
    keyB = keys_of(-x, -y);
    vecF = facing_of(x, y);
    vecB = facing_of(-x, -y);
}

}  // namespace seirinki
