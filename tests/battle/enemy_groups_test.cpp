/*
 * Checks how a battle is set up: which enemies a group brings, where they stand, their levels,
 * stats and rewards, and how empty party slots count. Most tests prepare saved values or flags,
 * call start_battle and read the tables in app, so anything that should influence the set-up has
 * to be in place before that call. Battlers share one index range, with the enemies from
 * btl_ply_max up to btl_chr_max, while tables such as btl_emy_no count enemies from 0.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_groups.h"
#include "battle/flow/enemy_rewards.h"
#include "data/tables/encounters.h"
#include "party/gold_and_statistics.h"
#include "party/stats.h"
#include "state/battler_flags.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

// Enemy indices begin here even if the party is small, since empty slots keep their place.
constexpr int kFirstEnemy = kPartyBattlers;

int enemy_count(const GameLib& app) { return app.btl_chr_max - app.btl_ply_max; }

TEST(EnemyGroups, EveryGroupPlacesItsEnemiesWithoutOverlap) {
    BattleGame game;
    GameLib& app = game.app;
    for (int round = 0; round < 3; ++round) {
        for (int group = 0; group < GDAT::monster_group_tbl.size(); ++group) {
            // -1 marks an unused place, so a row of nothing but -1 would bring no enemies.
            if (std::ranges::count(GDAT::monster_group_tbl[group], -1) ==
                GDAT::monster_group_tbl[group].size())
                continue;  // an empty group
            game.start_battle(group);
            const int enemies = enemy_count(app);
            // Without any enemy the loop below would check nothing and the group would pass
            // unnoticed.
            ASSERT_GE(enemies, 1) << "group " << group;
            for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
                EXPECT_GT(app.btl_chr_hp[idx], 0) << "group " << group;
                EXPECT_FALSE(BtlEmyNameGet(app, idx).empty()) << "group " << group;
                const int number = idx - app.btl_ply_max;
                const int covers = BtlEmyAreaScoreGet(app.btl_emy_no[number]);
                // A smaller count would mean that this enemy lacks an area that its size needs,
                // for example because another enemy took it.
                EXPECT_EQ(BtlEmyAreaPlacedCount(app, idx), covers)
                    << "group " << group << ", enemy " << number;
            }
        }
    }
}

TEST(EnemyGroups, ArenaTrialsUseTheirLevel) {
    // The saved cup counts from 0, so 5 is the sixth. Chance adds up to three levels, which allows
    // 300 to 303.
    constexpr int kSlimes = 85, kTrial = 1, kSixth = 5, kLevel = 300, kLevelsByChance = 3;
    BattleGame game;
    GameLib& app = game.app;
    set(app, saved::arena_battle, kTrial);
    set(app, saved::arena_cup, kSixth);
    game.start_battle(kSlimes);
    for (int number = 0; number < enemy_count(app); ++number) {
        EXPECT_GE(app.btl_emy_lv[number], kLevel);
        EXPECT_LE(app.btl_emy_lv[number], kLevel + kLevelsByChance);
        // Shows that the level has also reached the stats and not just the level table.
        EXPECT_GT(app.btl_chr_hp_max[app.btl_ply_max + number], 5000);
    }
}

TEST(EnemyGroups, PaidRareEnemiesGiveTwoToThreeLevels) {
    constexpr int kRare = 315, kLevel = 21, kGearForAll = 11'300;
    BattleGame game;
    GameLib& app = game.app;
    game.set_party_level(kLevel);
    set(app, saved::chain_group, kRare);
    app.mayose_btl_flg = true;
    game.start_battle(kRare);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        app.btl_chr_flg2[idx] = 0;  // no random variants, which give more experience
        // Adds to the totals in app without a fight, so in the end they cover the entire group.
        add_enemy_rewards(app, idx);
    }
    EXPECT_GT(app.btl_get_exp, 2 * GetNextExp(kLevel - 1));
    EXPECT_LT(app.btl_get_exp, 3 * GetNextExp(kLevel - 1))
        << "one rare enemy shouldn't give enough experience for three levels";
    EXPECT_GT(app.btl_get_gold, 0);
    // In whole numbers 11'300 / 3 is 3766, and one such battle has to stay below that.
    EXPECT_LT(app.btl_get_gold, kGearForAll / 3);
}

TEST(EnemyGroups, UnseenEnemiesStillAppearLaterInTheStory) {
    constexpr int kLaboratory = 75, kLaboratoryLater = 62;
    BattleGame game;
    GameLib& app = game.app;
    set(app, saved::story_progress[7], 110);
    const auto lives_in = [&](int group) {
        return std::ranges::count(GDAT::monster_group_tbl[group], app.now_monster_group_tbl[0]) > 0;
    };
    // In the first pass neither kind has been seen, in the second only kind 0, and both times the
    // laboratory keeps its own enemies. Once both are recorded, the call after the loop brings the
    // later group.
    for (const int kind : {0, 1}) {
        BtlEmyGroupSet(app, kLaboratory);
        EXPECT_TRUE(lives_in(kLaboratory));
        mon_zukan_set(app, GDAT::monster_group_tbl[kLaboratory][kind]);
    }
    BtlEmyGroupSet(app, kLaboratory);
    EXPECT_TRUE(lives_in(kLaboratoryLater));
}

TEST(EnemyGroups, RetriedBattleHasTheSameEnemies) {
    BattleGame game;
    GameLib& app = game.app;
    set(app, saved::difficulty, 1);
    game.start_battle(3);
    const auto group = app.now_monster_group_tbl;
    const auto areas = app.mon_set_area_tbl;
    // Has to be raised before the second start, which would otherwise choose enemies and areas
    // anew.
    app.btl_retry_flg = 1;
    game.start_battle(3);
    EXPECT_EQ(app.now_monster_group_tbl, group);
    EXPECT_EQ(app.mon_set_area_tbl, areas);
}

TEST(EnemyGroups, SingleEnemyStandsInTheMiddle) {
    BattleGame game;
    GameLib& app = game.app;
    struct Case {
        int size, area;
    };
    // The expected area is the one where the enemy's areas begin, so a whole row reports its start
    // and not the centre that it also covers.
    for (const auto [size, area] :
         {Case{enemy_size::single, enemy_area::centre},
          Case{enemy_size::row, enemy_area::start_of_middle_row},
          Case{enemy_size::pair_in_column, enemy_area::middle_of_front_row},
          Case{enemy_size::all_areas, kFirstEnemyArea}}) {
        game.start_battle(0);
        // start_battle has already placed group 0, whose areas would otherwise count as taken.
        BtlEmyAreaDataDeleteAll(app);
        EXPECT_EQ(BtlEmySetAreaGet(app, size, 0, 1), area) << "size " << size;
    }
}

TEST(EnemyAreas, LargeEnemiesNeedAllTheirAreas) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(0);
    BtlEmyAreaDataDeleteAll(app);
    // Fills the middle one of three columns, which leaves a single free column on each side.
    BtlEmyAreaDataSet(app, enemy_area::middle_of_front_row, kFirstEnemy, enemy_size::column);
    EXPECT_EQ(BtlEmySetAreaGet(app, enemy_size::block, 1, 2), -1)
        << "only single columns are free, so a large enemy shouldn't fit";
    EXPECT_EQ(BtlEmySetAreaGet(app, enemy_size::all_areas, 1, 2), -1);
    const int area = BtlEmySetAreaGet(app, enemy_size::column, 1, 2);
    EXPECT_TRUE(area == kFirstEnemyArea || area == kFirstEnemyArea + 2) << area;
    EXPECT_FALSE(IsBtlEmyAreaFree(app, enemy_area::centre));
    // Only the HP change. The area still belongs to the fallen enemy, so it takes kIgnoreDefeated
    // to see it as free.
    app.btl_chr_hp[kFirstEnemy] = 0;
    EXPECT_TRUE(IsBtlEmyAreaFree(app, enemy_area::centre, kIgnoreDefeated))
        << "the area of a fallen enemy should count as free";
}

TEST(EnemyValues, StatsKeepRisingBeyondTheTable) {
    EXPECT_EQ(BtlEmyDataGet(100, 99, enemy_value::hp), 5144);
    // One step beyond 99 still adds 50 HP, so the last value isn't just repeated.
    EXPECT_EQ(BtlEmyDataGet(100, 100, enemy_value::hp), 5194);
    EXPECT_EQ(BtlEmyDataGet(50, 1, enemy_value::gold), 81);
}

TEST(EnemyValues, MostEnemiesHaveTheirBaseLevel) {
    BattleGame game;
    std::array<int, 4> levels_above{};
    // at() throws for a result outside 0 to 3, which fails the test. In 10,000 draws the standard
    // deviation is about 46 for the first count and 17 for the last, so the limits below leave
    // more than four of them on each side.
    for (int i = 0; i < 10'000; ++i)
        ++levels_above.at(static_cast<std::size_t>(BtlEmyRandomLvGet(game.app)));
    EXPECT_NEAR(levels_above[0], 7000, 200);
    EXPECT_NEAR(levels_above[3], 300, 80);
}

TEST(EnemyValues, DifficultyAndVariantsChangeStatLevels) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(0);
    // Fixes the size, so that the kind of enemy in group 0 can't influence the levels through it.
    app.monster_dat_tbl[0][enemy_row::size] = enemy_size::single;
    app.btl_chr_flg2[kFirstEnemy] = 0;
    set(app, saved::difficulty, 0);
    // Difficulty 0 lowers the first six levels to four fifths, from 50 to 40, and leaves the last
    // two alone.
    EXPECT_EQ(GetBtlEmyParamLvTbl(app, kFirstEnemy, 50),
              (std::array{40, 40, 40, 40, 40, 40, 50, 50}));
    set(app, saved::difficulty, 1);
    app.btl_chr_flg2[kFirstEnemy] = battler_flag2::large_variant | battler_flag2::rapid_variant;
    EXPECT_EQ(GetBtlEmyParamLvTbl(app, kFirstEnemy, 50),
              (std::array{60, 68, 50, 68, 50, 60, 50, 50}));
}

TEST(PartyBattlers, EmptySlotsTakeNoPart) {
    constexpr int kEmptySlot = 5;
    BattleGame game(4);
    GameLib& app = game.app;
    game.start_battle(0);
    EXPECT_EQ(BtlPlayerMaxGet(app), 4);
    EXPECT_EQ(app.btl_ply_max, kPartyBattlers);
    // Empty slots count as defeated: six slots minus four members gives 2.
    EXPECT_EQ(app.btl_ply_death, 2);
    EXPECT_EQ(app.btl_chr_area[kEmptySlot], -1);
    EXPECT_EQ(BtlChrNameGet(app, kEmptySlot, true), "空き");
    EXPECT_FALSE(app.IsBtlUseJinkei);
    EXPECT_EQ(BtlAreaChrGet(app, kPartyAreas - 1), -1);
    EXPECT_EQ(app.btl_chr_hp[0], get(app, saved::hp[0]));
}

}  // namespace
