#include "state/engine_records.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace seirinki;

TEST(EngineRecords, RailHasItsKeysAndFacings) {
    const RailMoveData down_right(0, 2, 2, 4, 5);
    EXPECT_EQ(down_right.keyF, 72);
    EXPECT_EQ(down_right.keyB, 129);
    EXPECT_EQ(down_right.vecF, 7);
    EXPECT_EQ(down_right.vecB, 5);
    EXPECT_FLOAT_EQ(down_right.dist, std::sqrt(120.0f * 120 + 180 * 180));

    const RailMoveData up(1, 3, 9, 3, 1), nowhere(2, 3, 3, 3, 3);
    EXPECT_EQ(up.vecF, 1);
    EXPECT_EQ(up.vecB, 3);
    EXPECT_EQ(nowhere.vecF, -1);
    EXPECT_EQ(nowhere.keyF, 0);
}

TEST(EngineRecords, ACrossingEndsBeforeTheNextCell) {
    const MLCData crossing{2, 3, 4, 1};
    EXPECT_TRUE(crossing.IsOn(5, 3));
    EXPECT_FALSE(crossing.IsOn(6, 3));
    EXPECT_FALSE(crossing.IsOn(5, 4));
}
