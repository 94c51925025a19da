/*
 * Plays ten automatic battles in each of five areas, with the party size and level given for that
 * area, and expects to win them. BattleGame prepares the game and choose_by_tactics picks the
 * commands, so the loop only presses the select key and runs frames until the battle phase ends or
 * the frame limit is reached.
 */
#include <gtest/gtest.h>

#include "battle/battle_game.h"
#include "battle/flow/field_transition.h"
#include "data/tables/encounters.h"
#include "input/keys.h"
#include "party/stats.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/by_tactics.h"

using namespace seirinki;

namespace {

/// An area with the size and level of the party there, as in the output of
/// `tools/balance/simulate`.
struct Region {
    int area, members, level;
};

struct FirstRegions : testing::TestWithParam<Region> {};

TEST_P(FirstRegions, CanBeWonByAutoBattle) {
    constexpr int kBattles = 10, kMaxFrames = 5000;
    const auto [area, members, level] = GetParam();
    const auto groups = GDAT::map_monster_group_tbl[area];
    // The seed also picks the enemy group. With three groups, seeds 1, 2 and 3 give the indices 1,
    // 2 and 0.
    for (int seed = 1; seed <= kBattles; ++seed) {
        BattleGame game(members, seed);
        GameLib& app = game.app;
        for (int character = 0; character < members; ++character) {
            set(app, saved::level_index[character], level - 1);
            // Comes after the level and before the HP, which are filled up to the new maximum.
            lvup_dat_set(app, character, NextExp::set);
            set(app, saved::hp[character], chr_para_get(app, character, StatValue::max_hp));
        }
        game.sys.BtlPlyCommandCtrl = choose_by_tactics;
        game.start_battle(groups[seed % groups.size()]);
        app.gamPha = kPhaseBattle;
        for (int frame = 0; frame < kMaxFrames && app.gamPha == kPhaseBattle; ++frame) {
            app.joyTrg = kSelect;
            PhaBtlMain(app);
        }
        EXPECT_TRUE(app.btlWinFlg) << "group " << groups[seed % groups.size()];
    }
}

INSTANTIATE_TEST_SUITE_P(Journey, FirstRegions,
                         testing::Values(Region{20, 1, 2}, Region{0, 2, 4}, Region{1, 2, 6},
                                         Region{21, 3, 9}, Region{2, 3, 11}));

}  // namespace
