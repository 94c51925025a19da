/*
 * Tests single actions of a battle by calling the game's phase functions directly, without its
 * main loop. A test begins a battler's turn, sets up an attack, a skill or an item, and runs the
 * action, which gathers requests for damage; BtlDamageCommit then applies them and picks the next
 * phase, which may be a counterattack. The flags of an action live in the shared game state, so
 * begin_turn has to clear them before the next one. Later fixtures use the same steps for
 * summoning, merging and companions, and check that the order of turns stays valid.
 */
#include <numeric>
#include <set>

#include "battle/actions/after_skills.h"
#include "battle/actions/ailment_kinds.h"
#include "battle/actions/ailments.h"
#include "battle/actions/companions.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/fight.h"
#include "battle/actions/isolation.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/turn_effects.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_skill_targets.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/messages.h"
#include "battle/flow/retry.h"
#include "battle/flow/timeline.h"
#include "battle/flow/turn_start.h"
#include "battle/formations.h"
#include "battle/view/intent_icons.h"

#include "common/random.h"
#include "data/tables/battle_items.h"
#include "data/tables/formations.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "support/table_override.h"

using namespace seirinki;

namespace {

constexpr int kFireball = 0, kHeal = 68;

struct Actions : BattleTest {
    /// Returns the number of frames until an attack lands.
    int run_attack() {
        // An attack that never leaves the action phase gives 200, the limit that keeps the loop
        // finite.
        int frames = 0;
        for (; app.btl_pha == battle_phase::action && frames < 200; ++frames) {
            BtlTimeCtrl(app);
            BtlActionNorAttack(app);
        }
        return frames;
    }
    int enemy_hp() const {
        // Enemies take the battlers from `enemy` up to btl_chr_max, so the sum includes those who
        // joined during the battle.
        const auto hp = app.btl_chr_hp.begin();
        return std::accumulate(hp + enemy, hp + app.btl_chr_max, 0);
    }
    /// Starts a battler's turn as the battle does.
    void begin_turn(int idx) {
        set_actor(idx);
        // These flags survive from the previous action. One left set could make the new action
        // count as missed, already checked or already prepared.
        app.unableActFlg = app.IsBtlNotMahiKouka = app.IsBtlBousouChk = false;
        app.two_active_flg = app.doubleMagicFlg = app.oneChkKoukaFlg = false;
        app.skill_act_flg = app.isSkillActionMiss = app.BtlSkillActionDataSetFlg = false;
        app.atk_kaihi_flg = app.isBtlDamageReq = false;
        app.atk_kaihi_cnt = 0;
        app.btl_kouka_mukou = app.btl_kaihi_flg = app.btl_bkaihi_flg = {};
        app.btl_moji_flg = 0;
        app.btlStatusChkPha = 0;
        app.btlCountTime = 0;
        app.btl_pha = battle_phase::status_check;
    }
    /// Lets a battler use a skill on an area, up to the end of the action.
    void use_skill(int idx, int skill, int area) {
        begin_turn(idx);
        // Stores the skill and its area with the battler, as if they had been chosen on an earlier
        // turn.
        app.btl_chr_flg[idx] |= battler_flag::skill_prepared;
        app.btl_chr_skill[idx] = static_cast<std::int16_t>(skill);
        app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(area);
        // Skips the status check, so ailments neither hurt the battler nor stop the turn before
        // the skill is set up.
        app.btl_pha = battle_phase::command;
        // Preparing a skill can take several frames. The limit catches a skill that never leaves
        // the command phase, which is reported below.
        for (int i = 0; i < 100 && app.btl_pha == battle_phase::command; ++i) {
            BtlSkillActionDataSet(app);
        }
        app.btl_moji_flg = 0;
        // A skill that fails, for example under a seal, may not reach the action phase and has
        // nothing to carry out.
        if (app.btl_pha == battle_phase::action) BtlActionSkill(app);
        EXPECT_NE(app.btl_pha, battle_phase::command) << "skill " << skill;
        // Applies the gathered damage. If the target counters, the phase is `action` again
        // afterwards, with the target as the actor.
        BtlDamageCommit(app);
    }
};

TEST_F(Actions, AttackSpeedFollowsBattleSpeed) {
    set(app, saved::option_battle_effects, 1);
    // Triple speed has to take a third of the frames: 33 / 3 = 11.
    for (const auto& [speed, frames] : {std::pair{1, 33}, {3, 11}}) {
        app.sys->ply_speed = static_cast<float>(speed);
        begin_turn(0);
        BtlNormalAttackDataSet(app, 0, app.btl_chr_area[enemy]);
        EXPECT_EQ(run_attack(), frames);
    }
}

TEST_F(Actions, CounterattacksAreNotCountered) {
    app.btl_chr_flg[0] |= battler_flag::counterattacks;
    app.btl_chr_flg[enemy] |= battler_flag::counterattacks;
    // Both have enough HP to survive the exchange, as a defeated battler couldn't counter.
    app.btl_chr_hp[0] = app.btl_chr_hp_max[0] = app.btl_chr_hp[enemy] = app.btl_chr_hp_max[enemy] =
        90'000;
    begin_turn(enemy);
    BtlNormalAttackDataSet(app, enemy, app.btl_chr_area[0]);
    run_attack();
    BtlDamageCommit(app);
    // Applying the enemy's hit has started the counterattack of battler 0.
    ASSERT_EQ(app.btl_pha, battle_phase::action);
    EXPECT_EQ(app.btl_act_chr_idx, 0);
    run_attack();
    const int before = app.btl_chr_hp[enemy];
    BtlDamageCommit(app);
    // The enemy could counter as well, but a hit that is itself a counterattack ends the exchange.
    EXPECT_EQ(app.btl_pha, battle_phase::after_action);
    EXPECT_LE(app.btl_chr_hp[enemy], before);
}

TEST_F(Actions, SurvivalGearProtectsForOneWholeAction) {
    constexpr int kSavingArmour = 248, kArmour = 1;
    set(app, GetSoubiIdxHensu(GetCharaID(app, 0), kArmour), kSavingArmour);
    // Three deadly hits within one action leave 1 HP. The same three in the next action defeat the
    // member, so the protection covers a whole action but not a second one.
    for (const int left : {1, 0}) {
        begin_turn(enemy);
        for (int i = 0; i < 3; ++i) BtlDamageReqCtrl_O(app, 0, {.amount = -99'999'999});
        BtlDamageCommit(app);
        EXPECT_EQ(app.btl_chr_hp[0], left);
    }
}

TEST_F(Actions, ChargeWorksAfterACounterattack) {
    constexpr int kCharge = 51;
    app.btl_chr_hp[0] = app.btl_chr_hp_max[0] = app.btl_chr_hp[enemy] = app.btl_chr_hp_max[enemy] =
        90'000;
    app.btl_chr_flg[0] |= battler_flag::counterattacks;
    // Plays a complete turn with the skill, including the effects at its end, and returns the bit
    // that promises more damage for the next attack.
    const auto use_charge = [&] {
        BtlInitEveryTurn(app);
        use_skill(0, kCharge, app.btl_chr_area[0]);
        BtlPhaActEndSkillKoukaChk(app, 0);
        return app.btl_chr_flg3[0] & battler_flag3::next_damage_up;
    };
    begin_turn(0);
    ASSERT_TRUE(use_charge());
    begin_turn(enemy);
    BtlNormalAttackDataSet(app, enemy, app.btl_chr_area[0]);
    // The first round is the enemy's attack, the second the counterattack that it causes. Nothing
    // of that exchange may keep the skill from working on the member's next turn.
    for (int hit = 0; hit < 2; ++hit) {
        run_attack();
        BtlDamageCommit(app);
    }
    begin_turn(0);
    EXPECT_TRUE(use_charge());
}

TEST_F(Actions, SlowSkillKeepsItsWaitWhenCountered) {
    constexpr int kNova = 255;
    app.btl_chr_hp[0] = app.btl_chr_hp_max[0] = app.btl_chr_hp[enemy] = app.btl_chr_hp_max[enemy] =
        90'000;
    std::set<int> waits;
    // The first pass runs without a counterattack and the second with one.
    for (const int flags : {0, int{battler_flag::counterattacks}}) {
        // Assigns the flags instead of adding to them, so nothing of the first pass is left.
        app.btl_chr_flg[0] = flags;
        app.btl_act_que_time_cnt[enemy] = 0;
        use_skill(enemy, kNova, app.btl_chr_area[0]);
        EXPECT_EQ(app.btl_pha == battle_phase::action, flags != 0);
        // The wait has to come from the enemy's own skill, even though a counterattack by another
        // battler is under way at this point.
        BtlActEndTimeSet(app, enemy);
        waits.insert(app.btl_act_que_time_cnt[enemy]);
    }
    // A set keeps equal values once, so one entry means that both waits are the same.
    EXPECT_EQ(waits.size(), 1u);
    // Makes sure that the skill is really slow. With an ordinary wait, the comparison would prove
    // little.
    EXPECT_GT(*waits.begin(), average_turn_length(app));
}

TEST_F(Actions, GreatCureGivesResistanceToCuredAilments) {
    constexpr int kGreatCure = 123;
    for (const int ailment : {ailment_id::confusion, ailment_id::mark, ailment_id::sleep}) {
        // The status is a set of bits, so ailment number n becomes 1 << n. Each pass starts with
        // that one ailment.
        app.btl_chr_stat[1] = 1 << ailment;
        use_skill(0, kGreatCure, app.btl_chr_area[1]);
        EXPECT_EQ(app.btl_chr_stat[1], 0);
        // Even a chance of 100 has to fall to 0 for the ailment that was just cured.
        EXPECT_EQ(BtlStatusIjyouRandomValueGet(app, 1, ailment, 100), 0) << ailment;
    }
}

TEST_F(Actions, PoisonParalysisAndBurningEndByThemselves) {
    app.btl_chr_hp[0] = app.btl_chr_hp_write[0] = app.btl_chr_hp_max[0] = 1000;
    app.btl_chr_stat[0] = ailment::poison | ailment::paralysis | ailment::darkness;
    app.btl_poison_set_chr[0] = static_cast<std::int16_t>(enemy);
    // Each ailment gets a counter of 3, so ten turns are more than enough for all of them to end.
    for (const int counter : {counter::poison, counter::paralysis, counter::darkness}) {
        BtlStatusCounterSet(app, 0, counter, 3, 3);
    }
    app.btl_chr_flg[0] |= battler_flag::damaged_each_turn;
    app.HpTurnDamNum[0] = 30;
    std::vector<int> health;
    for (int turn = 0; turn < 10; ++turn) {
        begin_turn(0);
        // The status check can take several frames; 20 are allowed before the turn counts as
        // stuck.
        for (int frame = 0; frame < 20 && app.btl_pha == battle_phase::status_check; ++frame) {
            BtlStatusChk(app);
        }
        ASSERT_NE(app.btl_pha, battle_phase::status_check) << "turn " << turn;
        health.push_back(app.btl_chr_hp[0]);
    }
    // Each turn takes 50 for poison and 300 for the burning, which is 30% of 1000. HP go from 1000
    // to 650 and 300, and the third turn would take more than is left, so it stops at 1.
    EXPECT_EQ(health[0], 1000 - 50 - 300);
    EXPECT_EQ(health[1], 300);
    EXPECT_EQ(health[2], 1);  // the burning ends when 1 HP is left
    EXPECT_EQ(health[9], 1);
    EXPECT_EQ(app.btl_chr_stat[0], 0);
    EXPECT_FALSE(app.btl_chr_flg[0] & battler_flag::damaged_each_turn);
}

TEST_F(Actions, PoisonHurtsOncePerTurnEvenWhenCastingDespiteParalysis) {
    // The flag for the checked paralysis has to be set after this call, which clears it.
    begin_turn(0);
    app.btl_chr_stat[0] = ailment::poison | ailment::paralysis;
    BtlStatusCounterSet(app, 0, counter::poison, 3, 3);
    app.btl_chr_flg[0] |= battler_flag::skill_prepared;
    // Paralysis has already been checked, so the battler continues with the skill that it chose.
    app.IsBtlNotMahiKouka = true;
    // The status check runs again within the same turn. Poison has had its effect by then, so HP
    // must not change although its counter still stands at 3.
    const int before = app.btl_chr_hp[0];
    while (app.btl_pha == battle_phase::status_check) BtlStatusChk(app);
    EXPECT_EQ(app.btl_chr_hp[0], before);
}

TEST_F(Actions, SkillCostsEpAndDealsDamage) {
    app.btl_chr_sp[0] = app.btl_chr_sp_write[0] = 100;
    const int before = app.btl_chr_hp[enemy], cost = skill_row(kFireball).cost;
    // Uses are counted for the character, whose ID can differ from the battler's index.
    const int uses = SkillUseCountGetChr(app, GetCharaID(app, 0), kFireball);
    use_skill(0, kFireball, app.btl_chr_area[enemy]);
    EXPECT_LT(app.btl_chr_hp[enemy], before);
    EXPECT_EQ(app.btl_chr_sp[0], 100 - cost);
    EXPECT_EQ(SkillUseCountGetChr(app, GetCharaID(app, 0), kFireball), uses + 1);
    EXPECT_FALSE(app.btl_chr_flg[0] & battler_flag::skill_prepared);
    EXPECT_EQ(app.btl_get_gold_bonus, 0) << "only a victory should pay gold";
}

TEST_F(Actions, PhysicalSkillsAreReadFromTheirTable) {
    static constexpr List<int> kOfTheBody{"bskillTypeTbl", {kFireball}};
    // Replaces the table for this test with a list that holds just this skill. The mode below
    // therefore has to come from the table.
    const TableOverride list(GDAT::bskillTypeTbl, kOfTheBody);
    EXPECT_EQ(BtlSkillModeGet(kFireball), command::physical_skill);
}

TEST_F(Actions, SkillWithoutEnoughEpIsRefusedWithAReason) {
    const int cost = skill_row(kFireball).cost;
    // Tests the boundary: EP equal to the cost are enough, and one less is refused.
    EXPECT_TRUE(IsBtlSkillUseOK(app, 0, kFireball, {.ep = cost}));
    EXPECT_FALSE(IsBtlSkillUseOK(app, 0, kFireball, {.ep = cost - 1}));
    EXPECT_EQ(app.skl_use_err_code, refusal::no_ep);
}

TEST_F(Actions, SomeSkillsWorkOnceInEachBattle) {
    constexpr int kReleasesLimiter = 130;
    // The second battle shows that the limit is lifted again when a new battle starts.
    for (const int group : {5, 6}) {
        start_battle(group);
        EXPECT_TRUE(IsBtlSkillUseOK(app, 0, kReleasesLimiter));
        use_skill(0, kReleasesLimiter, app.btl_chr_area[0]);
        EXPECT_FALSE(IsBtlSkillUseOK(app, 0, kReleasesLimiter));
        EXPECT_NE(app.skl_use_err_code, 0)
            << "the player should be told why the skill can't be used";
    }
}

TEST_F(Actions, HealingStopsAtMaxHp) {
    app.btl_chr_sp[0] = app.btl_chr_sp_write[0] = 100;
    // A high value makes the healing larger than the missing HP, so that the limit comes into
    // play.
    app.btl_chr_mnd[0] = 500;
    app.btl_chr_hp[1] = app.btl_chr_hp_write[1] = 1;
    use_skill(0, kHeal, app.btl_chr_area[1]);
    EXPECT_EQ(app.btl_chr_hp[1], app.btl_chr_hp_max[1]);
}

TEST_F(Actions, ExchangedEpIsKeptAfterTheBattle) {
    constexpr int kExchanges = 159, kUser = 5;
    // The user has 3 EP and the target 5. After the exchange it is the other way round, and
    // BtlChrHpHensuuKousin writes both values to the save.
    app.btl_chr_sp[kUser] = 3;
    const int given = app.btl_chr_sp[0] = 5;
    use_skill(kUser, kExchanges, app.btl_chr_area[0]);
    BtlChrHpHensuuKousin(app);
    EXPECT_EQ(get(app, saved::ep[GetCharaID(app, kUser)]), given);
    EXPECT_EQ(get(app, saved::ep[GetCharaID(app, 0)]), 3);
}

TEST_F(Actions, StrongEnemiesAreDelayedLessUnlessBroken) {
    const int turn = average_turn_length(app);
    // A reference into the waiting times, so the last check reads what the break has done to the
    // same entry.
    int& waits = app.btl_act_que_time_cnt[enemy];
    const auto lost = [&](bool plain_battle, int marks) {
        app.normalBtlMode = plain_battle;
        app.btl_chr_flg2[enemy] = marks;
        waits = 0;
        // A delay of one turn with a limit of one turn counts in full in a plain battle, half for
        // a rapid variant, and a quarter outside plain battles.
        BtlKouchokuSet(app, enemy, {.amount = turn, .limit = turn});
        return waits;
    };
    EXPECT_EQ(lost(true, 0), turn);
    EXPECT_EQ(lost(true, battler_flag2::rapid_variant), turn / 2);
    EXPECT_EQ(lost(false, 0), turn / 4);
    BtlBreakKouchokuSet(app, enemy);
    // The entry still held a quarter of a turn, yet the result is exactly two turns. The break
    // replaces the earlier delay and ignores the reduction.
    EXPECT_EQ(waits, 2 * turn);
}

TEST_F(Actions, GuardBreakingSkillIgnoresGuards) {
    constexpr int kEndsGuards = 90;
    app.btl_chr_sp[0] = app.btl_chr_sp_write[0] = 100;
    // The two guards are kept in different sets of flags, and the skill has to clear both.
    app.btl_chr_flg[enemy] |= battler_flag::blocks_energy;
    app.btl_chr_flg2[enemy] |= battler_flag2::energy_mirror;
    use_skill(0, kEndsGuards, app.btl_chr_area[enemy]);
    EXPECT_FALSE(app.btl_chr_flg[enemy] & battler_flag::blocks_energy);
    EXPECT_FALSE(app.btl_chr_flg2[enemy] & battler_flag2::energy_mirror);
}

TEST_F(Actions, PercentageSkillDealsNormalDamageToBosses) {
    constexpr int kTakesShare = 110;
    app.btl_chr_hp[enemy] = app.btl_chr_hp_write[enemy] = app.btl_chr_hp_max[enemy] = 1'000'000;
    app.btl_chr_mnd[0] = 500;
    // Selects the rules for battles that aren't plain ones, where a share of 1,000,000 HP would be
    // far too much.
    app.normalBtlMode = false;
    const auto loss_by = [&](int skill) {
        const int before = app.btl_chr_hp[enemy];
        app.btl_chr_sp[0] = app.btl_chr_sp_write[0] = 999;
        // The same seed before each skill gives both the same random numbers, so luck doesn't
        // decide the comparison.
        set_seed(app, RandomStream::game, 1);
        use_skill(0, skill, app.btl_chr_area[enemy]);
        return before - app.btl_chr_hp[enemy];
    };
    EXPECT_GT(loss_by(kTakesShare), loss_by(kFireball));
}

TEST_F(Actions, SealedMemberFailsToCast) {
    app.btl_chr_stat[0] |= ailment::seal;
    const int before = app.btl_chr_hp[enemy], ep = app.btl_chr_sp[0];
    use_skill(0, kFireball, app.btl_chr_area[enemy]);
    EXPECT_TRUE(app.isSkillActionMiss);
    EXPECT_EQ(app.btl_chr_hp[enemy], before);
    // A failed cast costs no EP.
    EXPECT_EQ(app.btl_chr_sp[0], ep);
}

TEST_F(Actions, FormationResumesWhenAllMembersAreRevived) {
    constexpr int kEnergyLine = 9, kSecond = 1, kRevives = 80, kElixir = 20;
    SetJinkeiMaster(app, kEnergyLine);
    app.IsBtlUseJinkei = true;
    for (int slot = 0; slot < kPartyColumns; ++slot) {
        const int row = GDAT::jinkei_narabi_tbl[kEnergyLine][slot];
        // Puts each member in the row that the formation asks for and keeps the column. In row 1,
        // the member of column 2 gets cell 2 + kPartyColumns.
        move_to_cell(app, slot, slot + row * kPartyColumns);
    }
    NowBtlJinkeiTypeSet(app);
    // A copy of all bonuses, to compare with after the formation has ended and resumed.
    const auto strength = app.btl_chr_atk2;
    // Without a bonus here, the comparisons below would hold even if the formation never came
    // back.
    ASSERT_GT(strength[kSecond], 0);
    for (const bool by_item : {false, true}) {
        BtlDeathSet(app, kSecond, DefeatReason::defeated);
        // The second round runs at triple speed, where the message still has to stay for 90
        // frames.
        app.sys->ply_speed = by_item ? 3 : 1;
        BtlJinkeiEnd(app, kEnergyLine);
        EXPECT_EQ(app.btl_jinkei_type, 0) << "the formation should end when a member has fallen";
        EXPECT_EQ(app.btl_msg_log_tbl, message::formation_waits_for_all);
        for (int i = 0; i < 90; ++i) BtlMessageCtrl(app);
        EXPECT_FALSE(app.btl_msg_log_tbl.empty()) << "there should be time to read the message";
        // The bonus ends for those who are still standing, too.
        EXPECT_EQ(app.btl_chr_atk2[0], 0);
        if (by_item) {
            begin_turn(0);
            item_set(app, kElixir, 1);
            // The item is chosen by its place in this list, so entry 0 belongs to the 0 passed
            // below.
            app.have_item_list[0] = kElixir;
            BtlItemUseDataSet(app, 0, app.btl_chr_area[kSecond]);
            BtlActionItem(app);
        } else {
            app.btl_chr_sp[0] = app.btl_chr_sp_write[0] = 999;
            use_skill(0, kRevives, app.btl_chr_area[kSecond]);
        }
        EXPECT_GT(app.btl_chr_hp[kSecond], 0);
        EXPECT_EQ(app.btl_jinkei_type, kEnergyLine);
        EXPECT_EQ(app.btl_chr_atk2[0], strength[0]);
        EXPECT_EQ(app.btl_chr_atk2[kSecond], strength[kSecond]);
    }
    BtlChrKakuriSet(app, kSecond);
    // The check itself moves the isolation towards its end, so calling it until it returns false
    // brings the member back.
    while (BtlChrKakuriChk(app, kSecond)) {
    }
    EXPECT_EQ(app.btl_chr_atk2[kSecond], strength[kSecond])
        << "a member who returns from isolation should have the formation's bonus again";
}

struct SummoningSkills : Actions {
    static constexpr int kSplit = 221, kUnite = 222, kCall = 223;

    // Counts enemies with HP left. Defeated ones keep their slot, so btl_chr_max alone would give
    // too many.
    int standing_count() const {
        return static_cast<int>(std::count_if(app.btl_chr_hp.begin() + enemy,
                                              app.btl_chr_hp.begin() + app.btl_chr_max,
                                              [](int hp) { return hp > 0; }));
    }
    /// Checks that each battler with HP left is in the order of turns exactly once.
    void expect_valid_turn_order() const {
        const auto queue = app.btl_act_que_tbl.begin();
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            // Compares a count with a boolean: a battler with HP must be found once, and a
            // defeated one not at all.
            EXPECT_EQ(std::count(queue, queue + queue_length(app), idx), app.btl_chr_hp[idx] > 0)
                << "battler " << idx;
        }
    }
};

TEST_F(SummoningSkills, EnemiesSplitUntilNoRoomIsLeft) {
    const int before = standing_count();
    // Tries more often than there is room for, so the later uses have to end without adding
    // anybody.
    for (int i = 0; i < 12; ++i) {
        use_skill(enemy, kSplit, app.btl_chr_area[enemy]);
        expect_valid_turn_order();
    }
    EXPECT_GT(standing_count(), before);
    EXPECT_LE(standing_count(), kEnemyBattlers);
    EXPECT_EQ(app.btl_emy_name[standing_count() - 1], app.btl_emy_name[0]);
}

TEST_F(SummoningSkills, CalledEnemyReplacesADefeatedOne) {
    constexpr int kCaller = 82, kFriend = 73;
    // Which enemy is called depends on the number of the caller: 82 brings 73.
    app.btl_emy_no[0] = kCaller;
    use_skill(enemy, kCall, app.btl_chr_area[enemy]);
    const int last = app.btl_chr_max - 1, end = app.btl_chr_max;
    ASSERT_EQ(app.btl_emy_no[last - enemy], kFriend);
    begin_turn(0);
    BtlDamageReqCtrl_O(app, last, {.amount = -99'999'999});
    BtlDamageCommit(app);
    ASSERT_EQ(app.btl_chr_hp[last], 0);
    auto& plan = app.btl_emy_act_keep[last - enemy];
    // Leaves traces of a plan in the slot. The enemy that takes it over must not carry out the
    // plan of the defeated one.
    plan[enemy_plan::script_line] = plan[enemy_plan::is_announced] = 1;
    use_skill(enemy, kCall, app.btl_chr_area[enemy]);
    EXPECT_GT(app.btl_chr_hp[last], 0);
    // The slot is reused, so the number of battlers stays the same.
    EXPECT_EQ(app.btl_chr_max, end);
    EXPECT_EQ(plan[enemy_plan::script_line] + plan[enemy_plan::is_announced], 0);
    expect_valid_turn_order();
}

TEST_F(SummoningSkills, EnemiesMergeOnlyWithAPartner) {
    constexpr int kHalf = 203, kWhole = 204;
    use_skill(enemy, kSplit, app.btl_chr_area[enemy]);
    const int partner = app.btl_chr_max - 1, before = standing_count();
    // Just one of the two is a half at first, so the skill must change nothing. Once the partner
    // is a half too, two enemies become one.
    app.btl_emy_no[0] = kHalf;
    use_skill(enemy, kUnite, app.btl_chr_area[enemy]);
    EXPECT_EQ(standing_count(), before);
    app.btl_emy_no[partner - enemy] = kHalf;
    use_skill(enemy, kUnite, app.btl_chr_area[enemy]);
    EXPECT_EQ(standing_count(), before - 1);
    EXPECT_EQ(app.btl_emy_no[0], kWhole);
    // Removing the partner from the order of turns must not pass the turn to somebody else.
    EXPECT_EQ(acting_battler(app), enemy);
    expect_valid_turn_order();
}

// A merged enemy covers 2 × 2 areas, and the centre is always one of them.
TEST_F(SummoningSkills, MergedEnemyOccupiesAllItsAreas) {
    constexpr int kTwoHalves = 20, kCentre = 22;
    for (const bool centre_taken : {false, true}) {
        for (int area = kPartyAreas; area < kAreas; ++area) {
            SCOPED_TRACE(area);
            // The acting enemy would stand on the centre itself, so no third enemy can be put
            // there.
            if (centre_taken && area == kCentre) continue;
            start_battle(kTwoHalves);
            const auto put = [&](int idx, int target_area) {
                app.btl_chr_area[idx] = static_cast<std::int16_t>(target_area);
                BtlEmyAreaDataSet(app, target_area, idx, enemy_size::single);
            };
            // Clears the places from the start of the battle, so that the areas hold just the
            // enemies put there next.
            BtlEmyAreaDataDeleteAll(app);
            put(enemy, area);
            // The partner takes the last area, or the first enemy area when the actor is already
            // in the last one.
            put(enemy + 1, area == kAreas - 1 ? kPartyAreas : kAreas - 1);
            if (centre_taken) put(enemy + 2, kCentre);
            // choose_skill_target judges the skill stored here, so it has to be set first.
            app.selectSkillIdx = kUnite;
            EXPECT_EQ(choose_skill_target(app, enemy) == SkillDecision::use_skill, !centre_taken)
                << "an enemy should try to merge exactly if there is room";
            use_skill(enemy, kUnite, area);
            // After a merge the enemy covers all four areas; if the centre is taken, it stays on
            // its single one.
            EXPECT_EQ(BtlEmyAreaPlacedCount(app, enemy), centre_taken ? 1 : 4);
            EXPECT_EQ(BtlEmyAreaPlacedCount(app, enemy + 2), centre_taken);
        }
    }
}

TEST_F(SummoningSkills, CompanionDisappearsWithItsSummoner) {
    constexpr int kPudding = 361;
    use_skill(enemy, kPudding, app.btl_chr_area[enemy]);
    const int companion = app.btl_chr_max - 1;
    ASSERT_TRUE(is_summoned(app, companion));
    EXPECT_EQ(BtlChrNameGet(app, companion, true), "プリン");
    // The companion gets 12% of its summoner's maximum HP, but at least 1. A summoner with 200
    // gives 24; one with 5 would give 0 without the minimum.
    EXPECT_EQ(app.btl_chr_hp[companion], std::max(1, app.btl_chr_hp_max[enemy] * 12 / 100));
    expect_valid_turn_order();
    BtlEmyKeepActionSet(app, companion);
    // A missing intent becomes an empty one, so the test fails here instead of reading a value
    // that isn't there.
    EXPECT_EQ(enemy_intent(app, companion).value_or(Intent{}).action_icon, intent_icon::heal);
    begin_turn(companion);
    BtlHitogataSkillSet(app);
    EXPECT_TRUE(app.btl_chr_flg[companion] & battler_flag::skill_prepared);
    EXPECT_GE(BtlAreaChrGet(app, app.btl_chr_skill_tag[companion]), enemy)
        << "the companion should heal its own side";
    begin_turn(0);
    BtlDamageReqCtrl_O(app, enemy, {.amount = -99'999'999});
    BtlDamageCommit(app);
    // The companion was not hit itself; the defeat of its summoner removes it.
    EXPECT_EQ(app.btl_chr_hp[companion], 0);
    expect_valid_turn_order();
}

TEST(SmallParty, CompanionsFillOnlyFreeSlots) {
    constexpr int kMembers = 4;
    BattleGame game(kMembers);
    GameLib& app = game.app;
    game.start_battle(5);
    set(app, saved::option_battle_effects, 0);
    // Four members leave two free slots, so four companions can't all come. A second use still
    // ends with two.
    for (const int expected : {2, 2}) {
        // Puts battler 0 at the front by swapping, so the others stay in the order exactly once
        // and the length checked below holds.
        std::iter_swap(app.btl_act_que_tbl.begin(), std::ranges::find(app.btl_act_que_tbl, 0));
        app.selectSkillIdx = kFourCompanionsSkill;
        BtlHitogataShoukan(app);
        EXPECT_EQ(BtlPlyHitogataCountGet(app), expected);
    }
    // Companions who make way for new ones must not count as fallen members.
    EXPECT_EQ(app.btl_ply_death, 0);
    EXPECT_EQ(queue_length(app), kPartyBattlers + app.btl_emy_max);
}

TEST(SmallParty, LentCompanionComesForOneBattleAndItsRetry) {
    constexpr int kSnack = 3, kMembers = 4;
    BattleGame game(kMembers);
    GameLib& app = game.app;
    const auto come = [&] {
        game.start_battle(5);
        add_lent_companion(app);
        return BtlPlyHitogataCountGet(app);
    };
    set(app, lent_companion, kSnack + 1);
    // Has to run while the companion is still lent, because BtlRetry goes back to this state.
    BtlRetryInit(app);
    EXPECT_EQ(come(), 1);
    BtlRetry(app);
    EXPECT_EQ(come(), 1);
    // Without another retry, the companion has been used up and doesn't come again.
    EXPECT_EQ(come(), 0);
}

TEST(SmallParty, CompanionIsShownInEveryBattleOfAChain) {
    BattleGame game(4);
    GameLib& app = game.app;
    // Static, because the callback below captures nothing.
    static int seen = 0;
    app.sys->stage.show_companion = [](GameLib&, int, int, int) { ++seen; };
    set(app, lent_companion, 1);
    // The counter isn't reset between battles, so the second battle of the chain has to raise it
    // to 2.
    for (const int expected : {1, 2}) {
        game.start_battle(5);
        PhaBtlInitData2(app);
        EXPECT_EQ(seen, expected);
        app.btl_mayose_next_btl_flg = 1;
    }
}

/// Uses every skill from both sides, on friends and enemies. Each action has to end, and HP have to
/// stay between 0 and their maximum.
TEST_F(Actions, EverySkillCanBeUsedByEverybody) {
    for (int skill = 0; skill < GDAT::skill_data_tbl.size(); ++skill) {
        if (skill_row(skill).type == skill_type::passive) continue;
        for (const bool by_enemy : {false, true}) {
            for (const bool at_enemy : {false, true}) {
                // A fresh battle for each case, with groups from 5 to 24, so that one skill's
                // effects don't reach the next. Skill 23 meets group 8.
                start_battle(5 + skill % 20);
                const int actor = by_enemy ? enemy : 0, target = at_enemy ? enemy : 1;
                // Enough EP that no skill is refused for its cost.
                app.btl_chr_sp[actor] = app.btl_chr_sp_write[actor] = 9999;
                use_skill(actor, skill, app.btl_chr_area[target]);
                for (int idx = 0; idx < app.btl_chr_max; ++idx) {
                    SCOPED_TRACE(testing::Message() << "skill " << skill << ", battler " << idx);
                    ASSERT_GE(app.btl_chr_hp[idx], 0);
                    ASSERT_LE(app.btl_chr_hp[idx], std::max(0, app.btl_chr_hp_max[idx]));
                    // The shown and the written HP must agree once the damage has been applied.
                    ASSERT_EQ(app.btl_chr_hp[idx], app.btl_chr_hp_write[idx]);
                }
            }
        }
    }
}

/// Each usable item works on an enemy or on a friend who is defeated or has 1 HP and no EP.
/// Afterwards, the party has one less of it.
TEST_F(Actions, EveryItemIsUsedUp) {
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        const BattleItem row = GDAT::btlItemDataTbl[item];
        if (row.usable == -1) continue;
        start_battle(5);
        begin_turn(0);
        // Two of the item are given, so one must be left: neither none used nor all of them gone.
        item_set(app, item, 2);
        app.have_item_list[0] = static_cast<std::int16_t>(item);
        const bool attacks = IsBtlAtkItem(item),
                   revives = row.effects & battle_item_effect::revives;
        const int target = attacks ? enemy : 1;
        // A reviving item needs a defeated friend, and the others need one who still stands but
        // can gain HP.
        app.btl_chr_hp[1] = app.btl_chr_hp_write[1] = revives ? 0 : 1;
        app.btl_chr_sp[1] = 0;
        const int hp = app.btl_chr_hp[1], enemies = enemy_hp();
        BtlItemUseDataSet(app, 0, app.btl_chr_area[target]);
        BtlActionItem(app);
        BtlDamageCommit(app);
        EXPECT_EQ(item_get(app, item), 1);
        EXPECT_EQ(GetItemUseCount(app, item), 1);
        if (attacks) {
            EXPECT_LT(enemy_hp(), enemies) << GetItemName(item);
        }
        if (revives || (row.effects & battle_item_effect::restores_hp)) {
            EXPECT_GT(app.btl_chr_hp[1], hp) << GetItemName(item);
        }
        if (row.effects & battle_item_effect::restores_ep) {
            EXPECT_GT(app.btl_chr_sp[1], 0) << GetItemName(item);
        }
    }
}

TEST_F(Actions, HpAndEpItemsHealCompanions) {
    constexpr int kBoth = battle_item_effect::restores_hp | battle_item_effect::restores_ep;
    for (int item = 0; item < GDAT::btlItemDataTbl.size(); ++item) {
        // Compares the whole value, so items with a further effect are left out.
        if (GDAT::btlItemDataTbl[item].effects != kBoth) continue;
        start_battle(5);
        begin_turn(0);
        // Marks an ordinary member as a companion, which spares the test a real summoning.
        app.btl_chr_flg2[1] |= battler_flag2::summoned;
        app.btl_chr_hp[1] = app.btl_chr_hp_write[1] = 1;
        item_set(app, item, 1);
        app.have_item_list[0] = static_cast<std::int16_t>(item);
        BtlItemUseDataSet(app, 0, app.btl_chr_area[1]);
        BtlActionItem(app);
        // Healing is a negative amount of damage here.
        EXPECT_LT(apply_damage(1), 0) << GetItemName(item);
    }
}

TEST_F(Actions, TwoMedicinesCureEverything) {
    constexpr int kCures = 19, kRefreshes = 22, kFriend = 1;
    for (const int medicine : {kCures, kRefreshes}) {
        std::vector<int> all;
        for (const AilmentKind& kind : kAilmentKinds) {
            all.push_back(kind.bit());
            // Some ailments have a severe form with a bit of its own; 0 means that there is none.
            if (kind.severe_flag) all.push_back(kind.severe_flag);
        }
        for (const int ailing : all) {
            // Sets a single bit, so the medicine has to clear a severe form even without the
            // ordinary one.
            app.btl_chr_stat[kFriend] = ailing;
            begin_turn(0);
            item_set(app, medicine, 1);
            app.have_item_list[0] = medicine;
            BtlItemUseDataSet(app, 0, app.btl_chr_area[kFriend]);
            BtlActionItem(app);
            EXPECT_EQ(app.btl_chr_stat[kFriend], 0) << medicine << ' ' << ailing;
        }
    }
}

TEST_F(Actions, BombDamageDoesNotDependOnTheThrower) {
    constexpr int kBomb = 24;
    const auto damage_by = [&](int thrower) {
        start_battle(5);
        app.btl_chr_mnd[0] = 10;
        app.btl_chr_mnd[1] = 100;
        app.btl_chr_hp[enemy] = app.btl_chr_hp_write[enemy] = 1'000'000;
        begin_turn(thrower);
        item_set(app, kBomb, 1);
        app.have_item_list[0] = kBomb;
        // The same seed for both throwers, so the damage can be compared exactly.
        set_seed(app, RandomStream::game, 1);
        BtlItemUseDataSet(app, 0, app.btl_chr_area[enemy]);
        BtlActionItem(app);
        // The thrower's own value must be unchanged after the throw, whoever threw.
        EXPECT_EQ(app.btl_chr_mnd[0], 10);
        return apply_damage(enemy);
    };
    EXPECT_GT(damage_by(0), 0);
    EXPECT_EQ(damage_by(0), damage_by(1));
}

}  // namespace
