/*
 * Pins down the integer trigonometry by exact comparison, small rounding errors included. Sines
 * are scaled by 65536, arctangents are radians scaled by 4096, and directions divide a full turn
 * into 4096 steps.
 */
#include "common/fixed_point.h"

#include <gtest/gtest.h>

using namespace seirinki;

TEST(FixedPoint, SineOfWholeDegrees) {
    // 30 degrees gives 32767, one less than half of 65536.
    const int cases[][2] = {{0, 0},        {90, 65536},  {270, -65536}, {30, 32767},
                            {-90, -65536}, {450, 65536}, {360, 0}};
    for (const auto& [degrees, sine] : cases) EXPECT_EQ(sin_get(degrees), sine) << degrees;
}

TEST(FixedPoint, Arctangent) {
    EXPECT_EQ(fix_atan(4096), 3212);
    EXPECT_EQ(fix_atan(8192), 4534);
    // Each row is y, x, angle, and the signs of both pick the quadrant: (-1, -1) gives -9655,
    // about -135 degrees.
    const int cases[][3] = {{1, 1, 3212},   {-1, -1, -9655}, {1, -1, 9655}, {0, 0, 0},
                            {0, -5, 12867}, {5, 0, 6433},    {-5, 0, -6433}};
    for (const auto& [y, x, angle] : cases) EXPECT_EQ(fix_atan2(y, x), angle) << y << ", " << x;
}

TEST(FixedPoint, DirectionBetweenPoints) {
    // The diagonal (1, 1) gives 511, although an eighth of a turn is 512.
    const int cases[][3] = {{0, 0, 0},     {1, 0, 0},      {1, 1, 511},   {0, 1, 1024},
                            {-1, 0, 2049}, {-1, -1, 2560}, {0, -1, 3073}, {1, -1, 3586}};
    for (const auto& [x, y, direction] : cases)
        EXPECT_EQ(search_deg4096(0, 0, x, y), direction) << x << ", " << y;
    EXPECT_EQ(pos_vec_get(0, 0, 3, 3, 2), 2);
    EXPECT_EQ(pos_vec_get(0, 0, 1, -5, 0), 1);
}
