/*
 * Checks how long states with a turn counter last. Each test sets a flag or a counter on a battler
 * of a running battle, then advances the counter turn by turn until it reports the end of the
 * state. A counter takes a minimum and a maximum number of turns; if they are equal, the end is
 * certain.
 */
#include "battle/actions/status_counters.h"

#include <gtest/gtest.h>

#include "battle/actions/ailments.h"
#include "battle/actions/stat_changes.h"
#include "battle/battle_game.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

using namespace seirinki;

namespace {

constexpr TimedState kPoison{counter::poison, FlagWord::status, ailment::poison};
constexpr TimedState kSleep{counter::sleep, FlagWord::status, ailment::sleep};

struct StatusCounters : testing::Test {
    BattleGame game;
    GameLib& app = game.app;
    int enemy = 0;

    void SetUp() override {
        game.start_battle(5);
        enemy = app.btl_ply_max;
    }
    // Each call of BtlStatusCounterCtrl counts as one turn. A result of -1 means that the state
    // outlasted 200 turns.
    int run_until_expired(int idx, const TimedState& state) {
        for (int turn = 1; turn <= 200; ++turn) {
            if (BtlStatusCounterCtrl(app, idx, state)) return turn;
        }
        return -1;
    }
};

TEST_F(StatusCounters, PoisonEndsInItsThirdTurnAndLeavesAnEnemyResistant) {
    for (const int idx : {0, enemy}) {
        BtlStatFlgSet(app, idx, ailment::poison);
        BtlStatusCounterSet(app, idx, counter::poison, 3, 3);
        EXPECT_EQ(run_until_expired(idx, kPoison), 3);
        EXPECT_FALSE(app.btl_chr_stat[idx] & ailment::poison);
        EXPECT_EQ(bool(app.btl_chr_flg3[idx] & battler_flag3::resists_poison), idx == enemy);
    }
}

TEST_F(StatusCounters, PermanentStatesStayExceptSleep) {
    BtlStatFlgSet(app, 0, ailment::poison | ailment::sleep);
    BtlStatusCounterSet(app, 0, counter::poison, kPermanent, kPermanent);
    BtlStatusCounterSet(app, 0, counter::sleep, kPermanent, kPermanent);
    EXPECT_EQ(run_until_expired(0, kPoison), -1);
    // Sleep treats kPermanent as an ordinary number of turns and ends when that many have passed.
    EXPECT_EQ(run_until_expired(0, kSleep), kPermanent);
}

TEST_F(StatusCounters, StatesExpireWithRisingProbability) {
    int ended[9] = {};
    for (int i = 0; i < 2000; ++i) {
        // From turn 5 to turn 8 the chance to end rises in quarters: 1/4, 2/4, 3/4 and then
        // certainty, so the index never exceeds 8.
        BtlStatusCounterSet(app, 0, counter::atk, 5, 8);
        ++ended[run_until_expired(0, {counter::atk, FlagWord::status, ailment::atk_up})];
    }
    EXPECT_NEAR(ended[5], 500, 80);  // a quarter of the 2000 tries
    EXPECT_NEAR(ended[6], 750, 90);  // half of the remaining 1500
    EXPECT_NEAR(ended[7], 562, 80);  // three quarters of the remaining 750
    EXPECT_NEAR(ended[8], 188, 50);
}

}  // namespace
