/*
 * Checks who acts when: the real queue, the preview of it, and the advantage one side may have at
 * the start. A turn passes by charging the acting battler its waiting time, clearing act_chr_flg
 * and letting BtlActQueCtrl choose the next one. The preview is written to btl_act_order_tbl,
 * which later previews overwrite, so tests copy it before they go on.
 */
#include <gtest/gtest.h>

#include "battle/battle_game.h"
#include "battle/commands/menu.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/timeline.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

/// Ends the turn of the battler who is next.
void pass_turn(GameLib& app) {
    // The time must be charged first, while the acting battler is still the one whose turn ends.
    // Clearing the flag then lets the queue choose somebody new.
    BtlActEndTimeSet(app, acting_battler(app));
    app.act_chr_flg = false;
    BtlActQueCtrl(app);
}

TEST(Timeline, EverybodyActsInTheDisplayedOrder) {
    BattleGame game;
    GameLib& app = game.app;
    for (int group = 1; group <= 20; ++group) {
        game.start_battle(group);
        BtlActOrderTblSet(app);
        const auto displayed_order = app.btl_act_order_tbl;
        for (std::size_t turn = 0; turn < displayed_order.size(); ++turn) {
            // Starting a battle has already chosen the first battler, so turn 0 is checked before
            // any turn is passed.
            ASSERT_TRUE(app.act_chr_flg);
            ASSERT_EQ(acting_battler(app), displayed_order[turn])
                << "group " << group << ", turn " << turn;
            pass_turn(app);
        }
    }
}

TEST(Timeline, PreviewAfterASkillMatchesTheRealOrder) {
    BattleGame game;
    GameLib& app = game.app;
    // Counts the skills whose waiting time changes the order. If there were none, the comparison
    // below would prove nothing about waiting times.
    int later = 0;
    for (int skill = 0; skill < kPartySkills; ++skill) {
        // Each skill gets a fresh battle, so that the waits of earlier skills don't add up.
        // Enemies who come first are passed over until a party member is to act.
        game.start_battle(5);
        while (!IsBtlPlayer(app, acting_battler(app))) pass_turn(app);
        BtlActOrderTblSet(app);
        const auto before = app.btl_act_order_tbl;
        // Overwrites the same table, now as if the acting member used this skill.
        BtlActChgSkillWaitTempSet(app, skill);
        const auto displayed_order = app.btl_act_order_tbl;
        later += displayed_order != before;

        // Makes the choice real, so that ending the turn charges the wait that the preview
        // assumed.
        app.selectSkillIdx = skill;
        app.main_koudou_data[0][kept_command::command] = menu_command::skill;
        app.other_flg |= action_flag::skill_wait;
        for (std::size_t turn = 0; turn < displayed_order.size(); ++turn) {
            ASSERT_EQ(acting_battler(app), displayed_order[turn])
                << "skill " << skill << ", turn " << turn;
            pass_turn(app);
            // The skill was used for one turn only. The turns that follow are charged without it,
            // as in the preview.
            app.selectSkillIdx = 0;
            app.other_flg &= ~action_flag::skill_wait;
        }
    }
    EXPECT_GT(later, 0);
}

TEST(Timeline, LookingAheadChangesNothing) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(5);
    // This flag and the value below are set so that a preview that used them up without restoring
    // them would be noticed.
    app.btl_chr_flg[acting_battler(app)] |= battler_flag::acts_next;
    app.killKasokuValue = 50;
    const auto counters = app.btl_act_que_time_cnt;
    const auto queue = app.btl_act_que_tbl;
    const auto flags = app.btl_chr_flg;
    BtlActOrderTblSet(app);
    EXPECT_EQ(app.btl_act_que_time_cnt, counters);
    EXPECT_EQ(app.btl_act_que_tbl, queue);
    EXPECT_EQ(app.btl_chr_flg, flags);
    EXPECT_EQ(app.killKasokuValue, 50);
    EXPECT_TRUE(app.act_chr_flg);
}

TEST(Timeline, HalfSpeedRoundsInFavourOfTheSlow) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(5);
    // Battler 1 is one step from acting and all others are far away, so the queue stops almost at
    // once.
    for (int idx = 0; idx < app.btl_chr_max; ++idx) app.btl_act_que_time_cnt[idx] = 1000;
    app.btl_act_que_time_cnt[1] = 1;
    app.btl_chr_agl[0] = 7;
    app.btl_chr_agl2[0] = app.btl_chr_agl3[0] = app.btl_chr_add_agl[0] = 0;
    app.btl_chr_flg2[0] |= battler_flag2::half_speed;
    app.act_chr_flg = false;
    BtlActQueCtrl(app);
    EXPECT_EQ(acting_battler(app), 1);
    // Half of 7 is 3.5, and the counter falls by 4, from 1000 to 996, rather than by 3.
    EXPECT_EQ(app.btl_act_que_time_cnt[0], 996);
}

TEST(Timeline, SomebodyActsEvenWhenNobodyCan) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(5);
    // Nobody is able to act, yet the queue must still come to an end with a battler chosen.
    app.btl_chr_stat.fill(ailment::petrified);
    app.act_chr_flg = false;
    BtlActQueCtrl(app);
    EXPECT_TRUE(app.act_chr_flg);
}

TEST(Timeline, AmbushesNeedAFullPartyAndNormalDifficulty) {
    struct Case {
        int members, difficulty;
        bool possible;
    };
    for (const auto& [members, difficulty, possible] :
         {Case{6, 1, true}, Case{6, 0, false}, Case{5, 1, false}}) {
        // Both advantages are left to chance, so they are counted over 300 battles. Surprises must
        // appear only where they are possible, first strikes in all three cases.
        int surprises = 0, strikes = 0;
        BattleGame game(members);
        set(game.app, saved::difficulty, difficulty);
        for (int battle = 0; battle < 300; ++battle) {
            game.start_battle(5);
            surprises += game.app.fuiuchi_flg;
            strikes += game.app.sensei_flg;
            EXPECT_FALSE(game.app.sensei_flg && game.app.fuiuchi_flg);
            // Written as implications: if a side has the advantage, the battler to act must belong
            // to it.
            EXPECT_TRUE(!game.app.sensei_flg || IsBtlChrActionTurn(game.app));
            EXPECT_TRUE(!game.app.fuiuchi_flg || IsBtlEmyActionTurn(game.app));
        }
        EXPECT_EQ(surprises > 0, possible) << members << " members, difficulty " << difficulty;
        EXPECT_GT(strikes, 0);
    }
}

TEST(Timeline, RetriedChainBattleKeepsItsFirstStrike) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(1);
    app.sensei_flg = true;
    // Marks the next start as a further battle of a chain. The mark is removed again before the
    // retry, which has a flag of its own.
    app.btl_mayose_next_btl_flg = 1;
    game.start_battle(1);
    app.btl_mayose_next_btl_flg = 0;
    app.btl_retry_flg = 1;
    game.start_battle(1);
    // The first strike set by hand before the chain has to survive both the second battle and its
    // retry.
    EXPECT_TRUE(app.btl_moji_flg & message_flag::first_strike);
}

}  // namespace
