/*
 * Checks how values are split over the 16-bit elements of a save and joined again, and that access
 * out of range changes nothing and reads as 0.
 */
#include "state/saved_value.h"

#include <gtest/gtest.h>

#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

TEST(SavedValue, IsStoredInItsElements) {
    TestGame game;
    set(game.app, saved::hp[5], 99'999);
    EXPECT_EQ(get(game.app, saved::hp[5]), 99'999);
    // 99,999 is 65,536 + 34,463: the upper half is 1, and the lower half is stored as the signed
    // value -31,073.
    EXPECT_EQ(game.app.scr_hensu[560], static_cast<std::int16_t>(99'999 & 0xFFFF));
    EXPECT_EQ(game.app.scr_hensu[1281], 1);

    set(game.app, saved::max_damage_dealt, 999'999'999'999);
    EXPECT_EQ(get(game.app, saved::max_damage_dealt), 999'999'999'999);
    set(game.app, saved::gold, 2'147'483'647);
    add(game.app, saved::gold, 1);
    EXPECT_EQ(get(game.app, saved::gold), -2'147'483'648);
    set(game.app, saved::gold, -1);
    EXPECT_EQ(get(game.app, saved::gold), -1);

    set(game.app, saved::learned_skills(1, 17), 1);
    // Bit 17 of row 1 is bit 1 of that row's second element, hence the value 2.
    EXPECT_EQ(game.app.scr_hensu[763 + 27 + 1], 2);
    EXPECT_EQ(get(game.app, saved::learned_skills(1, 16)), 0);
}

TEST(SavedValue, OutOfRangeAccessIsHarmless) {
    // Row 6 would begin at element 925, inside the area, so a check of the area's size alone
    // wouldn't stop it.
    TestGame game;
    set(game.app, saved::learned_skills(6, 0), 1);
    set(game.app, saved::save16(11'000), 5);
    set(game.app, saved::save_byte(-1), 5);
    for (const auto element : game.app.scr_hensu) ASSERT_EQ(element, 0);
    EXPECT_EQ(get(game.app, saved::save16(11'000)), 0);
    EXPECT_EQ(get(game.app, saved::save_byte(7'000)), 0);
}
