/*
 * Checks whom a battle command hits: the enemy nearest to a tap, the areas a range covers, the
 * substitute for a fallen target, and the limit of the target list. The fixture fills the enemies'
 * three by three grid so that enemy number and area number run in step, which lets the result be
 * read as a small picture. Targets collect in one list inside app, so it has to be reset before
 * each new aim.
 */
#include <gtest/gtest.h>

#include <string>

#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

using namespace seirinki;

namespace {

/// Nine enemies, one on each area.
struct Targets : testing::Test {
    BattleGame game;
    // Refers into game, so it must be declared after it: members are initialised in the order of
    // declaration.
    GameLib& app = game.app;

    void SetUp() override {
        game.start_battle(0);
        app.btl_com_dat = command::energy_skill;
        app.btl_chr_max = kBattlers;
        for (int i = 0; i < kEnemyAreas; ++i) {
            // Enemies follow the party in the battler arrays. hit_enemies relies on enemy i
            // standing on area i.
            const int idx = kPartyBattlers + i;
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 10;
            app.btl_chr_area[idx] = static_cast<std::int16_t>(kFirstEnemyArea + i);
            // The place is recorded twice, by battler above and by area here, and the two must
            // agree.
            BtlEmyAreaDataSet(app, kFirstEnemyArea + i, idx, enemy_size::single);
        }
    }

    // Without the reset, targets of an earlier aim would still be in the list.
    void aim(int area, int range) {
        BtlTargetReset(app);
        BtlTargetSetRange(app, area, range);
    }

    /// Returns the enemies' side as three rows, front row first. X marks an enemy that is hit.
    std::string hit_enemies() const {
        std::string picture;
        for (int i = 0; i < kEnemyAreas; ++i) {
            // Puts a space before enemies 3 and 6, but none before enemy 0.
            if (i % kEnemyColumns == 0 && i) picture += ' ';
            picture += IsBtlTargetSetChr(app, kPartyBattlers + i) ? 'X' : '.';
        }
        return picture;
    }
};

TEST_F(Targets, TapBesideAllEnemiesTargetsNobody) {
    app.btlEmyTapAreaDataMax = 2;
    for (int i = 0; i < 2; ++i) {
        const int idx = kPartyBattlers + i;
        app.btl_chr_width[idx] = 180;
        app.btl_chr_height[idx] = 190;
        // The second enemy stands 90 to the right of the first and 110 lower. Being 180 wide and
        // 190 high, the two overlap.
        app.btl_chr_down_x[idx] = static_cast<std::int16_t>(240 + 90 * i);
        app.btl_chr_down_y[idx] = static_cast<std::int16_t>(300 + 110 * i);
        app.btlEmyTapAreaData[i] = kFirstEnemyArea + i;
        // The tap point lies half the height above the feet: 300 - 95 = 205.
        app.btlEmyTapPosData[i] = Vec2(240 + 90 * i, 205 + 110 * i);
    }
    const auto pressed = [&](int x, int y) {
        app.sys->last_tap_x = x;
        app.sys->last_tap_y = y;
        return GetTapNearEmyArea(app);
    };
    EXPECT_EQ(pressed(240, 200), kFirstEnemyArea);
    // This is about 52 from the second enemy's tap point (330, 315), but about 131 from the first
    // one's (240, 205).
    EXPECT_EQ(pressed(280, 330), kFirstEnemyArea + 1)
        << "where two enemies overlap, the nearer one should be chosen";
    // 158 to the left of the first tap point, which is more than half the width of an enemy.
    EXPECT_EQ(pressed(82, 260), -1) << "a tap beside the enemies shouldn't choose any of them";
    EXPECT_EQ(pressed(300, 490), -1) << "a tap on empty ground shouldn't choose an enemy";
}

TEST_F(Targets, EveryRangeCoversItsShape) {
    struct Case {
        int range, area;  ///< the enemies' areas are 0 to 8
        const char* hit;
    };
    using namespace range_code;
    // kOutside lies beyond the enemies' nine areas, so nobody should be hit from there.
    constexpr int kCentre = 4, kOutside = 12;
    // Some ranges ignore the aimed area's column, others start from it: row at area 1 takes only
    // areas 1 and 2. Shapes are cut off at the edge and don't wrap, so a cross at corner 0 covers
    // areas 0, 1 and 3.
    for (const auto& [range, area, hit] : {
             Case{single, kCentre, "... .X. ..."},
             Case{front_row, 0, "XXX ... ..."},
             Case{two_front_rows, 0, "XXX XXX ..."},
             Case{column, 1, ".X. .X. .X."},
             Case{outer_columns, 0, "X.X X.X X.X"},
             Case{range_code::row, 1, ".XX ... ..."},
             Case{outer_pairs, 0, "XX. ... XX."},
             Case{cross, kCentre, ".X. XXX .X."},
             Case{cross, 0, "XX. X.. ..."},
             Case{pair_in_row, 3, "... XX. ..."},
             Case{pair_in_column, 3, "... X.. X.."},
             Case{block, kCentre, "... .XX .XX"},
             Case{side, 7, "XXX XXX XXX"},
             Case{front_rows, 0, "XXX XXX ..."},
             Case{ring, 0, "XXX X.X XXX"},
             Case{diagonal_cross, kCentre, "X.X .X. X.X"},
             Case{two_columns, 0, "XX. XX. XX."},
             Case{back_row, kOutside, "... ... ..."},
             Case{neighbours, kCentre, "... ... ..."},
         }) {
        aim(kFirstEnemyArea + area, range);
        EXPECT_EQ(hit_enemies(), hit) << "range " << range << " at " << area;
    }
}

TEST_F(Targets, ALargeEnemyIsHitOnce) {
    for (int idx = kPartyBattlers + 1; idx < kBattlers; ++idx) app.btl_chr_hp[idx] = 0;
    // One enemy now occupies all areas, so each range below meets it several times.
    BtlEmyAreaDataSet(app, kFirstEnemyArea, kPartyBattlers, enemy_size::all_areas);
    for (const int range : {range_code::side, range_code::cross, range_code::block}) {
        aim(enemy_area::centre, range);
        // BtlTargetSet itself accepts the same battler repeatedly, as the last test shows, so
        // ranges must filter duplicates on their own.
        EXPECT_EQ(app.tag_set_idx_max, 1) << "range " << range;
    }
}

TEST_F(Targets, DefeatedTargetIsReplacedByAnAlly) {
    constexpr int kFirst = kPartyBattlers, kFallen = kFirst + 2, kLastStanding = kFirst + 3;
    // The comparison gives 1 HP to the last one standing and 0 to the others.
    for (int idx = kPartyBattlers; idx < kBattlers; ++idx)
        app.btl_chr_hp[idx] = idx == kLastStanding;
    EXPECT_EQ(BtlChangeDeathTarget(app, kFirst, TargetReplacement::first), kLastStanding);
    EXPECT_EQ(BtlChangeDeathTarget(app, kFirst, TargetReplacement::random), kLastStanding);
    // Enemy 3 stands in the second row. With the front row defeated, the search has to go on
    // behind it.
    EXPECT_EQ(BtlChangeDeathTarget(app, kFirst, TargetReplacement::front_row), kLastStanding);
    app.btl_chr_hp[kLastStanding] = 0;
    EXPECT_EQ(BtlChangeDeathTarget(app, kFallen, TargetReplacement::random), kFirst)
        << "if all enemies are defeated, the first one should be returned";
    // The enemies' btl_chr_hp is 0 by now, but btl_chr_hp_write was set to 10 in SetUp. With both
    // at 0, nobody can be picked and the answer is -1.
    app.btl_chr_hp_write.fill(0);
    EXPECT_EQ(BtlRandomChrGet(app, BattleSide::enemies), -1);
}

TEST_F(Targets, TargetListHoldsFiveHundredEntries) {
    BtlTargetReset(app);
    // The 501st entry must be dropped. The count afterwards is 1 because it counts different
    // battlers, not entries.
    for (int i = 0; i < 501; ++i) BtlTargetSet(app, kPartyBattlers);
    EXPECT_EQ(app.tag_set_idx_max, 500);
    EXPECT_EQ(BtlTargetCountGet(app), 1);
}

}  // namespace
