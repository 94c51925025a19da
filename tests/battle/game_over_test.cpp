#include <gtest/gtest.h>

#include <set>

#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/set_up.h"
#include "party/items.h"
#include "platform/purse.h"
#include "script/transitions.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/data/help_charts.h"

using namespace seirinki;

namespace {

constexpr int kStone = 376, kPrice = 120;

/// A party that has just been beaten.
struct GameOver : testing::Test {
    GameOver() {
        game.meet(5);
        for (int idx = 0; idx < 3; ++idx) BtlDeathSet(app, idx, Defeat::fallen);
        PhaBtlGameOverInit(app);
        finish_effect();
    }
    void finish_effect() {
        for (int i = 0; i < 200 && app.gamPha == kPhaseGameOver; ++i) BtlGameOverCtrl(app);
    }
    void take(int choice) {
        GetGameOverSelectText(app, choice);
        SetGameOverFadeOut(app);
        finish_effect();
    }
    BattleGame game{3};
    GameLib& app = game.app;
};

}  // namespace

TEST_F(GameOver, RevivalHasItsPrice) {
    const struct {
        int stones, points, group;
        bool grey;
        std::string_view reason;
    } cases[] = {{0, kPrice - 1, 5, true, "星晶石が足りないため復活できません。"},
                 {0, kPrice, 5, false, ""},
                 {1, 0, 5, false, ""},
                 {1, kPrice, 999, true, "この戦闘は復活できません。"}};
    for (const auto& c : cases) {
        item_set(app, kStone, c.stones);
        kakin_dat_set(app, c.points, false);
        set(app, place::monster_group, c.group);
        EXPECT_EQ(IsGameOverGrayDown(app, after_defeat::revive), c.grey) << c.points;
        EXPECT_EQ(GetGrayDownDialog(app), c.reason);
        EXPECT_FALSE(IsGameOverGrayDown(app, after_defeat::retry));
    }
}

TEST_F(GameOver, EverybodyRisesAndTheBattleGoesOn) {
    kakin_dat_set(app, 2 * kPrice, false);
    take(after_defeat::revive);
    EXPECT_EQ(app.gamPha, kPhaseBattle);
    EXPECT_EQ(app.btl_shouhi_agp_num, -kPrice) << "taken when the battle is over";
    EXPECT_EQ(kakin_dat_get(app), 2 * kPrice);
    for (int i = 0; i < 2000 && app.btl_ply_death > kPartyBattlers - 3; ++i) PhaBtlMain(app);
    for (int idx = 0; idx < 3; ++idx) EXPECT_EQ(app.btl_chr_hp[idx], app.btl_chr_hp_max[idx]);
}

TEST_F(GameOver, AStoneIsUsedBeforeThePurse) {
    item_set(app, kStone, 1);
    kakin_dat_set(app, kPrice, false);
    take(after_defeat::revive);
    EXPECT_EQ(item_get(app, kStone), 0);
    EXPECT_EQ(app.btl_shouhi_agp_num, 0);
}

TEST_F(GameOver, TheOtherWaysLeadBackOrHome) {
    set(app, place::charts_seen[XdGUI::Info::Chart::CHART_BTL_START], 1);
    take(after_defeat::retry);
    EXPECT_EQ(app.gamPha, kPhaseBattleAgain);
    EXPECT_EQ(get(app, place::charts_seen[XdGUI::Info::Chart::CHART_BTL_START]), 1)
        << "nothing is explained twice";
    app.gamPha = kPhaseGameOver;
    take(after_defeat::give_up);
    EXPECT_EQ(app.gamPha, kPhaseTitleSetUp);
}

TEST_F(GameOver, HintsAreDifferent) {
    for (int i = 0; i < 50; ++i) {
        const auto hints = GetBtlGameOverHintText(app);
        EXPECT_EQ(std::set(hints.begin(), hints.end()).size(), 3u);
    }
}
