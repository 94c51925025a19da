#include <gtest/gtest.h>

#include "battle/actions/normal_attack.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

void attack_first(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

/// Lets the game run until it reaches a phase; false after too long. The result of a battle is read
/// by key.
bool reach(Game& game, int phase, int most) {
    for (int i = 0; i < most && game.app.gamPha != phase; ++i) {
        game.app.btl_result_flg&& i % 10 == 0 ? game.press(rt::Key::enter) : game.frames();
    }
    return game.app.gamPha == phase;
}

TEST(Battle, ANewPartyWinsItsFirstOneByItselfWhenTold) {
    Game game;
    GameLib& app = game.app;
    game.go_to_title();
    app.gamPha = kPhaseNewGame;
    ASSERT_TRUE(reach(game, kPhaseField, 600));
    game.frames(30);
    set(app, place::monster_group, 0);  // what lives around the first town
    app.gamPha = kPhaseBattleStart;
    ASSERT_TRUE(reach(game, kPhaseBattle, 100));
    app.btl_auto_flg_keep = true;
    ASSERT_TRUE(reach(game, kPhaseField, 20'000));
    EXPECT_TRUE(app.btlWinFlg);
}

TEST(Battle, LeadsFromTheFieldAndBackToWhereThePartyStood) {
    Game game;
    GameLib& app = game.app;
    game.go_to_title();
    app.gamPha = kPhaseNewGame;
    ASSERT_TRUE(reach(game, kPhaseField, 600));
    game.frames(30);
    for (int slot = 0; slot < 4; ++slot) SetCharaID(app, slot, slot);
    set(app, place::hp[1], 1);
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];

    app.sys->BtlPlyCommandCtrl = attack_first;
    set(app, place::monster_group, 1);
    app.gamPha = kPhaseBattleStart;
    ASSERT_TRUE(reach(game, kPhaseBattle, 100));
    ASSERT_TRUE(reach(game, kPhaseField, 20'000));
    EXPECT_TRUE(app.btlWinFlg);
    EXPECT_EQ(app.gchr_x[app.plyIdx], x);
    EXPECT_EQ(app.gchr_y[app.plyIdx], y);
    EXPECT_EQ(get(app, place::hp[1]), chr_para_get(app, 1, StatValue::max_hp));
    EXPECT_EQ(leader_num_get(app), 4);
    game.frames(60);
    EXPECT_GT(game.light(), 0.2) << "the map is seen again";
}

}  // namespace
