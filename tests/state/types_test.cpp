/*
 * Checks that an index out of range ends the process if _GLIBCXX_ASSERTIONS is defined, and
 * otherwise changes nothing and reads as 0.
 */
#include "state/types.h"

#include <gtest/gtest.h>

using namespace seirinki;

TEST(Array, OutOfRangeIndexChangesNothing) {
    Array<int, 2, 3> rows{};
#ifdef _GLIBCXX_ASSERTIONS
    EXPECT_DEATH(rows[0][3] = 7, "element 3 of an array with 3");
    EXPECT_DEATH(rows[-1][0] = 7, "element -1 of an array with 2");
#else
    rows[0][3] = 7;
    rows[-1][0] = 7;
    EXPECT_EQ(rows[0][3], 0);
    EXPECT_EQ(rows, (Array<int, 2, 3>{}));
#endif
}
