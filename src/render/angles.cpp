#include "render/angles.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "data/tables/numbers.h"

namespace seirinki {
namespace {

/// Returns the square root of a positive number, rounded down, with Newton's method.
std::int64_t integer_root(std::int64_t n) {
    std::int64_t root = n;
    for (;;) {
        const std::int64_t next = (n / root + root) / 2;
        if (next >= root) return root;
        root = next;
    }
}

/// Returns the angle, in whole degrees from 0 to 90, whose sine is closest to `sine`.
int angle_of_sine(std::int64_t sine) {
    for (int i = 0; i < 90; ++i) {
        const int below = GDAT::sin90_tbl[i], above = GDAT::sin90_tbl[i + 1];
        if (sine >= below && sine <= above) return sine - below > above - sine ? i + 1 : i;
    }
    return 90;
}

}  // namespace

int sub_deg_get(int x1, int y1, int x2, int y2) {
    const std::int64_t dx = std::int64_t{x2} - x1, dy = std::int64_t{y2} - y1;
    if (dx == 0 && dy == 0) return 0;
    constexpr int kSineScale = 65535;  // the sines in `sin90_tbl` go up to 65,536
    const std::int64_t length = integer_root(dx * dx + dy * dy);
    const int angle = angle_of_sine(std::abs(dy * kSineScale / length));
    if (dy < 0) return dx > 0 ? angle : 180 - angle;
    return (dx < 0 ? 180 + angle : 360 - angle) % 360;
}

}  // namespace seirinki
