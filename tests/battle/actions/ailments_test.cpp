/*
 * These tests run status ailments, stat changes, isolation and defeat handling against a started
 * battle. They write the battler arrays of `app` directly, call one or more battle functions, then
 * read back flags, turn counters and HP. Party members are indexed from 0 and enemies from
 * `btl_ply_max`, so the same arrays serve both sides. Most tests inflict with `kGuaranteedChance`
 * to keep luck out of the result.
 */
#include "battle/actions/ailments.h"

#include <gtest/gtest.h>

#include <set>

#include "battle/actions/isolation.h"
#include "battle/actions/revival.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/actions/turn_effects.h"
#include "battle/battle_game.h"
#include "battle/flow/defeat.h"
#include "battle/flow/outcome.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

using namespace seirinki;

namespace {

struct Ailments : testing::Test {
    BattleGame game;
    GameLib& app = game.app;
    int enemy = 0;

    // Clearing the flags drops any resistance the enemy starts with, and normal mode keeps the
    // boss reduction out of tests that don't ask for it.
    void SetUp() override {
        game.start_battle(5);
        enemy = app.btl_ply_max;
        app.btl_chr_flg3[enemy] = 0;
        app.normalBtlMode = true;
    }
    int chance(int idx, int ailment, int base_chance) {
        return BtlStatusIjyouRandomValueGet(app, idx, ailment, base_chance);
    }
};

TEST_F(Ailments, ResistancesBossesAndHeldAilmentsLowerTheChance) {
    EXPECT_EQ(chance(enemy, ailment_id::poison, 60), 60);
    app.normalBtlMode = false;
    EXPECT_EQ(chance(enemy, ailment_id::poison, 60), 30);
    // A boss halves 60 to 30, yet a chance of 100 or the guaranteed one passes unreduced.
    EXPECT_EQ(chance(enemy, ailment_id::poison, 100), 100);
    EXPECT_EQ(chance(enemy, ailment_id::poison, kGuaranteedChance), kGuaranteedChance);
    // Resistance beats even a guaranteed chance, but only for its own ailment: sleep still gets
    // 100.
    app.btl_chr_flg3[enemy] = battler_flag3::resists_poison;
    EXPECT_EQ(chance(enemy, ailment_id::poison, kGuaranteedChance), 0);
    EXPECT_EQ(chance(enemy, ailment_id::sleep, 100), 100);
    // Holding an ailment also makes its chance 0, with no resistance flag involved.
    BtlStatFlgSet(app, enemy, ailment::sleep);
    EXPECT_EQ(chance(enemy, ailment_id::sleep, 100), 0);
}

TEST_F(Ailments, InflictedAilmentLastsUntilCured) {
    BtlBadStatusSet(app, enemy, ailment_id::poison, {.chance = kGuaranteedChance});
    EXPECT_TRUE(app.attack_hit_flg);
    EXPECT_TRUE(BtlIjouFlgChk(app, enemy));
    EXPECT_EQ(GetBtlRemainingStatusCounter(app, enemy, counter::poison), 3);
    BtlBadStatusSet(app, enemy, ailment_id::sleep, {.chance = kGuaranteedChance});
    EXPECT_EQ(GetIjyouAllNum(app, enemy), 2);
    // With `false` the reset is complete: both ailments go, and so does the poison counter's
    // maximum.
    BtlIjouReset(app, enemy, false);
    EXPECT_EQ(app.btl_chr_stat[enemy], 0);
    EXPECT_EQ(app.btl_stat_chk_max_cnt[enemy][counter::poison], 0);
}

TEST_F(Ailments, SecondPoisoningBecomesSevere) {
    // With 1000 HP the expected numbers read as percentages: 50 is 5 percent for plain poison, 100
    // is 10 percent for severe.
    app.btl_chr_hp_max[0] = app.btl_chr_hp[0] = app.btl_chr_hp_write[0] = 1000;
    const auto poisoned = [&] {
        BtlBadStatusSet(app, 0, ailment_id::poison, {.chance = kGuaranteedChance});
        return GetPoisonDamage(app, 0, enemy);
    };
    EXPECT_EQ(poisoned(), 50);
    EXPECT_FALSE(app.isBtlTurnIjouRankUp);
    EXPECT_EQ(poisoned(), 100);
    EXPECT_TRUE(app.isBtlTurnIjouRankUp);
    EXPECT_EQ(app.btl_chr_stat[0], ailment::severe_poison);
    EXPECT_EQ(GetBtlRemainingStatusCounter(app, 0, counter::poison), 3);
    // Severe poison is the last step, so a third poisoning has no chance.
    EXPECT_EQ(chance(0, ailment_id::poison, 100), 0);
    BtlStatusFlgOff(app, 0, ailment::poison);  // as plain remedies do
    EXPECT_EQ(app.btl_chr_stat[0], 0);
    // Darkness has no severe form; inflicting it twice leaves the same single flag.
    BtlBadStatusSet(app, 0, ailment_id::darkness, {.chance = kGuaranteedChance});
    BtlBadStatusSet(app, 0, ailment_id::darkness, {.chance = kGuaranteedChance});
    EXPECT_EQ(app.btl_chr_stat[0], ailment::darkness);
}

TEST_F(Ailments, ConfusionChangesSkillCostsEachTurn) {
    constexpr int kFireball = 0;
    const int gauge = skill_cost(app, 0, kFirstBreakSkill);
    app.btl_chr_sp_max[0] = 300;
    app.btl_act_que_tbl[0] = 0;
    std::set<int> prices;
    for (int turn = 0; turn < 8; ++turn) {
        BtlBadStatusSet(app, 0, ailment_id::confusion);
        // The phase goes back to 0 so that each pass runs the status check from its start.
        app.btlStatusChkPha = 0;
        BtlStatusChk(app);
        const int price = skill_cost(app, 0, kFireball);
        prices.insert(price);
        // The raised marker must agree with the price: a price equal to or below the table cost
        // doesn't count as raised. The break skill's cost stays the same throughout.
        EXPECT_EQ(is_cost_raised_by_confusion(app, 0, kFireball),
                  price > skill_row(kFireball).cost);
        EXPECT_EQ(skill_cost(app, 0, kFirstBreakSkill), gauge);
    }
    // Eight turns must give at least five different prices, which leaves room for a few repeats.
    EXPECT_GT(prices.size(), 4u);
}

TEST_F(Ailments, PartialCureReducesSeverePoison) {
    app.btl_chr_stat[0] = ailment::severe_poison | ailment::sleep;
    BtlStatusCounterSet(app, 0, counter::poison, 4, 4);
    // With `true` the reset only steps severe poison down to plain poison. Sleep stays, and the
    // poison counter keeps its maximum of 4 instead of restarting.
    BtlIjouReset(app, 0, true);
    EXPECT_EQ(app.btl_chr_stat[0], ailment::poison | ailment::sleep);
    EXPECT_EQ(app.btl_stat_chk_max_cnt[0][counter::poison], 4);
}

TEST_F(Ailments, RemovingAResistanceReturnsWhetherOneExisted) {
    EXPECT_FALSE(BtlIjouTaiseiReset(app, enemy, true));
    app.btl_chr_flg3[enemy] = battler_flag3::resists_poison | battler_flag3::resists_sleep;
    // One call removes one resistance, here poison, and leaves sleep for a later call.
    EXPECT_TRUE(BtlIjouTaiseiReset(app, enemy, true));
    EXPECT_EQ(app.btl_chr_flg3[enemy], battler_flag3::resists_sleep);
}

TEST_F(Ailments, RandomAilmentsAreAllDifferent) {
    BtlRandomStatusIjyouSet(app, enemy, 99, 0);
    EXPECT_EQ(GetIjyouAllNum(app, enemy), 4);
    // The first call stops at four ailments although 99 were asked for. This one starts with those
    // four held and must still return, not keep searching for a new one.
    BtlRandomStatusIjyouSet(app, enemy, 99, 0);
}

TEST_F(Ailments, RandomAilmentIsNewToTheTarget) {
    const int others = ailment::severe_poison | ailment::darkness;
    for (int i = 0; i < 20; ++i) {
        // Three ailments are held, so the one added must be the missing one: paralysis on even
        // passes, sleep on odd ones.
        app.btl_chr_stat[enemy] = others | (i % 2 ? ailment::paralysis : ailment::sleep);
        BtlRandomStatusIjyouSet(app, enemy, 1, 0);
        EXPECT_EQ(app.btl_chr_stat[enemy], others | ailment::paralysis | ailment::sleep);
    }
}

TEST_F(Ailments, StatsChangeInSteps) {
    const auto change = [&](int value, int amount) {
        BtlStatusChangeCtrl(app, enemy, {.stat = value, .amount = amount});
        return stat_change(app, enemy, value);
    };
    // Changes add up and stop at 30: 15 + 30 gives 30, and a further 15 changes nothing, so it
    // counts as a miss. Then 30 - 45 gives -15, which swaps the up flag for the down flag.
    EXPECT_EQ(change(stat_id::atk, 15), 15);
    EXPECT_EQ(change(stat_id::atk, 30), 30);
    EXPECT_EQ(app.btl_chr_stat[enemy], ailment::atk_up);
    EXPECT_EQ(change(stat_id::atk, 15), 30);
    EXPECT_FALSE(app.attack_hit_flg);
    EXPECT_EQ(change(stat_id::atk, -45), -15);
    EXPECT_EQ(app.btl_chr_stat[enemy], ailment::atk_down);
    EXPECT_EQ(change(stat_id::mnd, 15), 15);
    EXPECT_EQ(total_stat_change(app, enemy, stat_id::mdef),
              15);  // rises together with the mind stat
    // Clearing bad states removes the attack drop but keeps the mind raise, which needs
    // `BtlStatUpDelete`.
    BtlBadStatusClear(app, enemy);
    EXPECT_EQ(stat_change(app, enemy, stat_id::atk), 0);
    EXPECT_EQ(stat_change(app, enemy, stat_id::mnd), 15);
    BtlStatUpDelete(app, enemy);
    EXPECT_EQ(app.btl_chr_stat[enemy], 0);
}

TEST_F(Ailments, MndAndMdefChangesAreIndependent) {
    const auto change = [&](int value, int amount) {
        BtlStatusChangeCtrl(app, enemy, {.stat = value, .amount = amount});
        return total_stat_change(app, enemy, stat_id::mdef);
    };
    EXPECT_EQ(change(stat_id::mdef, 30), 30);
    // The limit of 30 applies to the total, not to the stored parts: mind keeps its 15 here. The
    // next change makes it 15 - 30 = -15, so the total is 30 - 15 = 15.
    EXPECT_EQ(change(stat_id::mnd, 15), 30);
    EXPECT_EQ(change(stat_id::mnd, -30), 15);
    BtlStatusFlgOff(app, enemy, stat_change_flags(stat_id::mnd));
    EXPECT_EQ(total_stat_change(app, enemy, stat_id::mdef), 30);
}

TEST_F(Ailments, BossesRecoverSoonerAndMetalEnemiesAreImmune) {
    app.normalBtlMode = false;
    BtlStatusChangeCtrl(app, enemy, {.stat = stat_id::agl, .amount = -15});
    EXPECT_EQ(app.btl_stat_chk_max_cnt[enemy][counter::agl], 4);
    // A defence of -1 marks a metal enemy. The second drop is refused, so agility stays at -15
    // instead of reaching -30.
    app.btl_chr_def[enemy] = -1;
    BtlStatusChangeCtrl(app, enemy, {.stat = stat_id::agl, .amount = -15});
    EXPECT_EQ(stat_change(app, enemy, stat_id::agl), -15);
}

TEST_F(Ailments, DefeatClearsTemporaryStates) {
    app.btl_chr_flg[0] = battler_flag::will_revive_partly | battler_flag::counterattacks;
    app.btl_chr_flg2[0] = battler_flag2::summoned | battler_flag2::berserk;
    // With `keep`, the partial revival and summoned flags survive, while counterattacks and
    // berserk are cleared.
    BtlChangeParameterClear(app, 0, PersistentStates::keep);
    EXPECT_EQ(app.btl_chr_flg[0], battler_flag::will_revive_partly);
    EXPECT_EQ(app.btl_chr_flg2[0], battler_flag2::summoned);
}

TEST_F(Ailments, AnIsolatedMemberIsAwayForFiveTurnsAndCannotBeRevived) {
    const int hp = app.btl_chr_hp[0];
    BtlChrKakuriSet(app, 0);
    EXPECT_EQ(app.btl_chr_hp[0], 0);
    EXPECT_EQ(BtlRevivalSet(app, 0, 100, 0), 0);
    // The check returns true four times and false on the fifth call, which also restores the HP.
    // The limit of 10 ends the loop if the member never comes back.
    int away = 0;
    while (away < 10 && BtlChrKakuriChk(app, 0)) ++away;
    EXPECT_EQ(away, 4) << "the member should be away for four turns and act in the fifth";
    EXPECT_EQ(app.btl_chr_hp[0], hp);

    // Isolated again, the member has 0 HP when the last enemy falls, so deciding the outcome has
    // to bring the HP back without waiting for the turns to run out.
    BtlChrKakuriSet(app, 0);
    for (int idx = enemy; idx < app.btl_chr_max; ++idx)
        BtlDeathSet(app, idx, DefeatReason::defeated);
    EXPECT_TRUE(start_outcome_if_decided(app));
    EXPECT_EQ(app.btl_chr_hp[0], hp) << "the member should come back when the battle is won";
}

}  // namespace
