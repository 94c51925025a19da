/*
 * Guards values and rules of the game tables that a change of data could break unnoticed, from
 * shop stock and option texts to formation caps and action chances. Most expected numbers are
 * written out, so an intended change of the data has to be made here too. The tests only read the
 * tables and depend on no order.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "data/tables/arena.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/formations.h"
#include "data/tables/growth.h"
#include "data/tables/items.h"
#include "data/tables/map_files.h"
#include "data/tables/options.h"
#include "data/tables/shops.h"
#include "data/tables/skills.h"
#include "data/texts/options.h"
#include "party/item_ids.h"

namespace seirinki {
namespace {

/// Returns how many pieces of equipment a shop may offer by chance at a step of the story.
int offered_gear_count(int rank_bit, int first, int end) {
    // The shift binds tighter than the or: for bit 3 the mask is 8 plus the extra bits in row 3 of
    // `ittenmono_shop_tbl`.
    const int ranks = 1 << rank_bit | GDAT::ittenmono_shop_tbl[rank_bit];
    int pieces = 0;
    // An item counts once if it shares at least one bit with the mask. `end` itself is excluded,
    // so weapons and armour don't overlap.
    for (int item = first; item < end; ++item) pieces += (GDAT::item_shop_tbl[item] & ranks) != 0;
    return pieces;
}

TEST(ShopRanks, OfferEnoughGearAtEachStoryStep) {
    // Bit 1 is not in this list, so the minimum of 3 isn't demanded there.
    for (int rank_bit : {0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}) {
        EXPECT_GE(offered_gear_count(rank_bit, kFirstWeapon, kFirstArmour), 3)
            << "weapons at " << rank_bit;
        EXPECT_GE(offered_gear_count(rank_bit, kFirstArmour, kFirstAccessory), 3)
            << "armour at " << rank_bit;
    }
}

TEST(Options, ValueCountsMatchTheirTexts) {
    constexpr int kGaugeFrom = 100;
    // The loop uses one number to index counts and texts, so a difference in size ends the test
    // before it.
    ASSERT_EQ(MSTR::opt_tbl.size(), GDAT::sys_sav_tbl.size());
    ASSERT_EQ(MSTR::opt_tbl.size(), GDAT::opt_idx_cnt.size());
    for (const int listed : GDAT::opt_dat_idx) {
        const int count = listed < 0 ? 0 : GDAT::opt_idx_cnt[listed];
        // Negative entries and counts of 0 have no texts to compare, and counts above 100 are
        // skipped. Exactly 100 is still compared.
        if (count == 0 || count > kGaugeFrom) continue;
        const auto values = MSTR::opt_dat_str[listed];
        // Counts the texts for which `empty` is false, so unused places don't matter.
        EXPECT_EQ(std::ranges::count(values, false, &FixedText::empty), count) << listed;
    }
}

TEST(MapFiles, ExistForAllMapsAndKinds) {
    int files = 0;
    for (int map = 0; map < 35; ++map) {
        for (int kind = 0; kind < 19; ++kind) files += !map_ptn_file(map, kind).empty();
    }
    // Out of 35 * 19 = 665 combinations, 568 have a file name. The files themselves aren't opened.
    EXPECT_EQ(files, 568);
}

TEST(Formations, CountBattlesUpToTheirCap) {
    // With the first flag set, the second lowers the cap from 50 to 20 unless the third is set
    // too.
    EXPECT_EQ(formation_battle_cap(false, false, true), 20);
    EXPECT_EQ(formation_battle_cap(true, false, false), 50);
    EXPECT_EQ(formation_battle_cap(true, true, false), 20);
    EXPECT_EQ(formation_battle_cap(true, true, true), 50);
}

TEST(Formations, EscapingNeverUnlocksAFormation) {
    // 20 drops to 19, just below the cap, while 12 is under it and stays.
    EXPECT_EQ(formation_battles_after_escape(20, true, false), 19);
    EXPECT_EQ(formation_battles_after_escape(12, false, false), 12);
    EXPECT_EQ(formation_battles_after_escape(51, true, true), 50);
    EXPECT_EQ(formation_battles_after_escape(30, false, true), 20);
}

/// Returns a row of chances as a flat list: percent, action, percent, action …
std::vector<int> chances(int row) {
    std::vector<int> cells;
    for (const ChanceCode& chance : GDAT::btl_emy_act_tbl[row])
        cells.insert(cells.end(), {chance.percent, chance.code});
    return cells;
}

TEST(Tables, ActionChancesKeepTheirValues) {
    EXPECT_EQ(chances(0), (std::vector{100, 0}));
    // Percents needn't rise along a row: here 80 is followed by 50. The last one is 100 in all
    // four rows tested.
    EXPECT_EQ(chances(13), (std::vector{80, 0, 50, 3, 100, 4}));
    EXPECT_EQ(chances(58), (std::vector{30, 0, 50, 3, 70, 4, 100, 1}));
    EXPECT_EQ(chances(85), (std::vector{25, 3, 100, 6}));
}

TEST(Tables, OutOfRangeRowsReturnTheFallback) {
    EXPECT_EQ(GDAT::item_price_tbl[-1], GDAT::item_price_tbl.fallback);
    EXPECT_EQ(GDAT::item_price_tbl[9999], GDAT::item_price_tbl.fallback);
    // A missing row of a table of lists acts as an empty list, and even its cell 0 can be read and
    // gives 0.
    EXPECT_EQ(GDAT::stat_tbl[99].size(), 0);
    EXPECT_EQ(GDAT::stat_tbl[99][0], 0);
    EXPECT_EQ(skill_row(301).effect1, SkillCode::none);
}

}  // namespace
}  // namespace seirinki
