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
    GameLib& app = game.app;

    void SetUp() override {
        game.start_battle(0);
        app.btl_com_dat = command::energy_skill;
        app.btl_chr_max = kBattlers;
        for (int i = 0; i < kEnemyAreas; ++i) {
            const int idx = kPartyBattlers + i;
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 10;
            app.btl_chr_area[idx] = static_cast<std::int16_t>(kPartyAreas + i);
            BtlEmyAreaDataSet(app, kPartyAreas + i, idx, enemy_size::single);
        }
    }

    void aim(int area, int range) {
        BtlTargetReset(app);
        BtlTargetSetRange(app, area, range);
    }

    /// Returns the enemies' side as three rows, front row first. X marks an enemy that is hit.
    std::string hit_enemies() const {
        std::string picture;
        for (int i = 0; i < kEnemyAreas; ++i) {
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
        app.btl_chr_down_x[idx] = static_cast<std::int16_t>(240 + 90 * i);
        app.btl_chr_down_y[idx] = static_cast<std::int16_t>(300 + 110 * i);
        app.btlEmyTapAreaData[i] = kPartyAreas + i;
        app.btlEmyTapPosData[i] = Vec2(240 + 90 * i, 205 + 110 * i);
    }
    const auto pressed = [&](int x, int y) {
        app.sys->last_tap_x = x;
        app.sys->last_tap_y = y;
        return GetTapNearEmyArea(app);
    };
    EXPECT_EQ(pressed(240, 200), kPartyAreas);
    EXPECT_EQ(pressed(280, 330), kPartyAreas + 1)
        << "where two enemies overlap, the nearer one should be chosen";
    EXPECT_EQ(pressed(82, 260), -1) << "a tap beside the enemies shouldn't choose any of them";
    EXPECT_EQ(pressed(300, 490), -1) << "a tap on empty ground shouldn't choose an enemy";
}

TEST_F(Targets, EveryRangeCoversItsShape) {
    struct Case {
        int range, area;
        const char* hit;
    };
    for (const auto& [range, area, hit] : {
             Case{0, 22, "... .X. ..."},  Case{3, 18, "XXX ... ..."},  Case{4, 18, "XXX XXX ..."},
             Case{7, 19, ".X. .X. .X."},  Case{9, 18, "X.X X.X X.X"},  Case{11, 19, ".XX ... ..."},
             Case{13, 18, "XX. ... XX."}, Case{14, 22, ".X. XXX .X."}, Case{14, 18, "XX. X.. ..."},
             Case{19, 21, "... XX. ..."}, Case{20, 21, "... X.. X.."}, Case{21, 22, "... .XX .XX"},
             Case{23, 25, "XXX XXX XXX"}, Case{25, 18, "XXX XXX ..."}, Case{26, 18, "XXX X.X XXX"},
             Case{27, 22, "X.X .X. X.X"}, Case{28, 18, "XX. XX. XX."}, Case{5, 30, "... ... ..."},
             Case{18, 22, "... ... ..."},
         }) {
        aim(area, range);
        EXPECT_EQ(hit_enemies(), hit) << "range " << range << " at " << area;
    }
}

TEST_F(Targets, ALargeEnemyIsHitOnce) {
    for (int idx = kPartyBattlers + 1; idx < kBattlers; ++idx) app.btl_chr_hp[idx] = 0;
    BtlEmyAreaDataSet(app, 18, kPartyBattlers, enemy_size::all_areas);
    for (const int range : std::initializer_list<int>{range_code::side, 14, range_code::block}) {
        aim(22, range);
        EXPECT_EQ(app.tag_set_idx_max, 1) << "range " << range;
    }
}

TEST_F(Targets, DefeatedTargetIsReplacedByAnAlly) {
    for (int idx = kPartyBattlers; idx < kBattlers; ++idx) app.btl_chr_hp[idx] = idx == 9;
    EXPECT_EQ(BtlChangeDeathTarget(app, 6, TargetReplacement::first), 9);
    EXPECT_EQ(BtlChangeDeathTarget(app, 6, TargetReplacement::random), 9);
    EXPECT_EQ(BtlChangeDeathTarget(app, 6, TargetReplacement::front_row), 9);
    app.btl_chr_hp[9] = 0;
    EXPECT_EQ(BtlChangeDeathTarget(app, 8, TargetReplacement::random), 6)
        << "if all enemies are defeated, the first one should be returned";
    app.btl_chr_hp_write.fill(0);
    EXPECT_EQ(BtlRandomChrGet(app, BattleSide::enemies), -1);
}

TEST_F(Targets, TargetListHoldsFiveHundredEntries) {
    BtlTargetReset(app);
    for (int i = 0; i < 501; ++i) BtlTargetSet(app, 6);
    EXPECT_EQ(app.tag_set_idx_max, 500);
    EXPECT_EQ(BtlTargetCountGet(app), 1);
}

}  // namespace
