#include "common/fixed_point.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "data/tables/numbers.h"

namespace seirinki {
namespace {

constexpr int kOne = 4096, kPi = 12867, kHalfPi = 6433;

int fix_div(int x, int y) { return static_cast<int>(std::int64_t{x} * kOne / y); }

/// Returns the arctangent of a ratio between -1 and 1, as a continued fraction:
/// x / (1 + x² / (3 + 4x² / (5 + 9x² / 7)))
int small_atan(int x) {
    int fraction = 0;  // calculated from the innermost fraction (9x² / 7) outwards
    for (const int n : {3, 2, 1})
        fraction = fix_div(fix_mul(n * n * x, x), (2 * n + 1) * kOne + fraction);
    return fix_div(x, kOne + fraction);
}

}  // namespace

int sin_get(int degrees) {
    if (degrees < 0) degrees += 360;
    if (degrees >= 360) degrees -= 360;
    const bool lower_half = degrees > 180;
    if (lower_half) degrees -= 180;
    const int value = GDAT::sin90_tbl[degrees <= 90 ? degrees : 180 - degrees];
    return lower_half ? -value : value;
}

int fix_mul(int x, int y) { return static_cast<int>(std::int64_t{x} * y / kOne); }

int fix_atan(int ratio) {
    // Beyond ±1, uses atan(x) = ±π/2 - atan(1/x).
    if (ratio > kOne) return kHalfPi - small_atan(fix_div(kOne, ratio));
    if (ratio < -kOne) return -kHalfPi - small_atan(fix_div(kOne, ratio));
    return small_atan(ratio);
}

int fix_atan2(int y, int x) {
    if (x == 0 && y == 0) return 0;
    if (x == 0) return y > 0 ? kHalfPi : -kHalfPi;
    const int angle = fix_atan(fix_div(y, x));
    if (x > 0) return angle;
    return y < 0 ? angle - kPi : angle + kPi;
}

int search_deg4096(int x1, int y1, int x2, int y2) {
    int angle = fix_atan2(y2 - y1, x2 - x1);
    if (angle < 0) angle += 2 * kPi;
    // Radians have the factor 4,096, and a turn has 4,096 steps. So the direction is angle / 6.28,
    // rounded.
    constexpr int kHundredfoldTurn = 628, kLastDirection = 4095;
    const int direction = (angle * 100 + kHundredfoldTurn / 2) / kHundredfoldTurn;
    return std::min(direction, kLastDirection);
}

int pos_vec_get(int x1, int y1, int x2, int y2, int facing) {
    const int x = x2 - x1, y = y2 - y1;
    if (std::abs(x) == std::abs(y)) return facing;
    constexpr int kRight = 0, kUp = 1, kLeft = 2, kDown = 3;
    if (std::abs(x) < std::abs(y)) return y < 0 ? kUp : kDown;
    return x < 0 ? kLeft : kRight;
}

}  // namespace seirinki
