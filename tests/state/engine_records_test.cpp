/*
 * Checks the keys, facings and length that a rail derives from its two ends, and which cells a
 * crossing covers.
 */
#include "state/engine_records.h"

#include <gtest/gtest.h>

#include <cmath>

#include "input/keys.h"
#include "state/cell_size.h"

using namespace seirinki;

TEST(EngineRecords, RailHasItsKeysAndFacings) {
    enum Facing { kFacingUp = 1, kFacingDown = 3, kFacingUpLeft = 5, kFacingDownRight = 7 };
    // The rail runs from (2, 2) to (4, 5), so 2 cells to the right and 3 down.
    const RailMoveData down_right(0, 2, 2, 4, 5);
    EXPECT_EQ(down_right.keyF, kDown | kRight);
    EXPECT_EQ(down_right.keyB, kUp | kLeft);
    EXPECT_EQ(down_right.vecF, kFacingDownRight);
    EXPECT_EQ(down_right.vecB, kFacingUpLeft);
    EXPECT_FLOAT_EQ(down_right.dist, std::hypot(2.0f * kCellSize, 3.0f * kCellSize));

    const RailMoveData up(1, 3, 9, 3, 1), nowhere(2, 3, 3, 3, 3);
    EXPECT_EQ(up.vecF, kFacingUp);
    EXPECT_EQ(up.vecB, kFacingDown);
    EXPECT_EQ(nowhere.vecF, -1);
    EXPECT_EQ(nowhere.keyF, 0);
}

TEST(EngineRecords, ACrossingEndsBeforeTheNextCell) {
    // Four cells from x = 2 are 2 to 5, so 6 is already outside. The height of 1 leaves only y =
    // 3.
    const MLCData crossing{2, 3, 4, 1};
    EXPECT_TRUE(crossing.IsOn(5, 3));
    EXPECT_FALSE(crossing.IsOn(6, 3));
    EXPECT_FALSE(crossing.IsOn(5, 4));
}
