// Tests what each effect code does to its targets. These rules stay the same even if the skills
// that use a code change.

#include <array>

#include "battle/actions/ailments.h"
#include "battle/actions/fight.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/turn_effects.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/timeline.h"
#include "battle/positions.h"
#include "data/tables/elements.h"
#include "party/skills.h"

using namespace seirinki;

namespace {

// The tables kept for enemies alone start at index 0, so the entries of kFoe in btl_emy_zoku and
// btl_emy_act_keep have index 0, while the btl_chr tables use kFoe itself.
constexpr int kActor = 0, kFriend = 1, kFoe = kPartyBattlers;

// Gives three battlers the same round numbers, so that the expected values in kCases can be worked
// out by hand: 400 of 1000 HP, 300 of 1000 EP and 100 in each stat. HP and EP differ on purpose,
// otherwise a swap of the two would go unnoticed.
struct EffectCodes : BattleTest {
    void SetUp() override {
        start_battle(5);
        set_actor(kActor);
        for (const int idx : {kActor, kFriend, kFoe}) {
            app.btl_chr_hp_max[idx] = app.btl_chr_sp_max[idx] = 1000;
            // The points and their _write counterparts are set together, so that they agree when
            // the effect starts.
            for (auto* points : {&app.btl_chr_hp, &app.btl_chr_hp_write}) (*points)[idx] = 400;
            for (auto* points : {&app.btl_chr_sp, &app.btl_chr_sp_write}) (*points)[idx] = 300;
            app.btl_chr_atk[idx] = app.btl_chr_def[idx] = app.btl_chr_mnd[idx] = 100;
            app.btl_chr_agl[idx] = app.btl_chr_mdef[idx] = 100;
            // A wait far from 0 makes it visible whether an effect moved the battler in the order
            // of turns or left the wait alone.
            app.btl_act_que_time_cnt[idx] = 1000;
        }
    }

    /// Applies one effect code, as part of a supporting or an attacking skill, and then the pending
    /// damage. Returns false if skills of this kind don't support the code.
    bool apply(SkillCode code, int target, SkillRow row, bool supports) {
        // The row is a copy, so the case in the table stays as it is.
        row.effect1 = code;
        app.btl_com_dat = command::energy_skill;
        SkillEffect effect{app, kActor, target, row};
        effect.code = code;
        // Handlers that read the value and handlers that read param1 directly get the same number.
        effect.value = row.param1;
        const std::array support{kHealingEffects, kStatRaisingEffects, kSpecialSupportEffects};
        const std::array attack{kAilmentEffects, kEarlySpecialEffects, kWeakeningEffects,
                                kStateTransferEffects, kLateSpecialEffects};
        bool is_supported = false;
        const auto use = [&](const auto& tables) {
            for (const auto& table : tables) {
                const auto found = std::ranges::find(table, code, &EffectHandler::code);
                // The first table that lists the code wins. Without this check a code listed in
                // two tables would be applied twice.
                if (is_supported || found == table.end()) continue;
                found->apply(effect);
                is_supported = true;
            }
        };
        // A code is looked up only in the tables of the requested kind, so the same code can be
        // supported for one kind and unsupported for the other.
        supports ? use(support) : use(attack);
        // States are tried last, and only for supporting skills whose code none of the tables has.
        if (supports && !is_supported) is_supported = give_support_state(effect);
        // Pending damage has to be committed before the caller reads btl_chr_hp. This also runs
        // when no handler was found.
        BtlDamageCommit(app);
        return is_supported;
    }
};

using Look = std::int64_t (*)(const GameLib& app);
// The battler and the stat are template parameters, not arguments, so that each instantiation is a
// plain function that can be stored as a Look. The result is signed: a stat lowered by 15 gives
// -15.
template <int Idx, int Value>
std::int64_t change(const GameLib& app) {
    return stat_change(app, Idx, Value);
}
// HP start at 400 of 1000. A heal with a power of 20 adds 20% of the maximum, 400 + 200 = 600, and
// a revival with 25 sets 250. The buff paid with HP takes 10% of the maximum, 400 - 100 = 300.
template <int Idx>
std::int64_t hp(const GameLib& app) {
    return app.btl_chr_hp[Idx];
}
// EP start at 300 of 1000. A recovery with a power of 20 gives 300 + 200 = 500, and one with a
// param1 of 10 gives 300 + 100 = 400. A loss of half takes it from the current EP, not from the
// maximum, and leaves 150.
template <int Idx>
std::int64_t ep(const GameLib& app) {
    return app.btl_chr_sp[Idx];
}
// Returns the whole word of status flags, so an expected 0 means that not a single ailment is
// left.
template <int Idx>
std::int64_t stat(const GameLib& app) {
    return app.btl_chr_stat[Idx];
}
// Reads the stat itself and not its recorded change: berserk takes it from 100 to 140.
template <int Idx>
std::int64_t speed(const GameLib& app) {
    return app.btl_chr_agl[Idx];
}
// The lower the wait, the sooner the turn: an immediate turn sets it to -1. The actor's own wait
// stays at 1000 if the actor is the target.
template <int Idx>
std::int64_t wait(const GameLib& app) {
    return app.btl_act_que_time_cnt[Idx];
}

// One line of the table: after `before`, the code is applied to the target with this row, and then
// `look` has to return the expected value.
struct Case {
    SkillCode code;
    int target;
    SkillRow row;
    // This may look at a battler other than the target. Stealing a buff, for example, targets the
    // foe, but the check reads the actor.
    Look look;
    std::int64_t expected;
    // Runs after SetUp and before the effect. It stays null if the common starting values are
    // enough.
    void (*before)(GameLib& app) = nullptr;
};

void lower_defence(GameLib& app) { set_stat_change(app, kFriend, stat_id::def, -15); }
void poison_friend(GameLib& app) { app.btl_chr_stat[kFriend] |= ailment::poison; }
// Sets three flags at once, as one cure has to remove them all.
void seal_friend(GameLib& app) {
    app.btl_chr_stat[kFriend] |= ailment::seal | ailment::confusion | ailment::mark;
}
void raise_foe(GameLib& app) { set_stat_change(app, kFoe, stat_id::atk, 15); }
void raise_actor(GameLib& app) { set_stat_change(app, kActor, stat_id::def, 15); }
// Sets only the flag and leaves the speed at 100. If berserk is applied again, the speed must stay
// there, which shows that the bonus isn't given twice.
void enrage_friend(GameLib& app) { app.btl_chr_flg2[kFriend] |= battler_flag2::berserk; }
void defeat_friend(GameLib& app) { app.btl_chr_hp[kFriend] = app.btl_chr_hp_write[kFriend] = 0; }

constexpr int kHalf = 50, kSure = 100;
// The side of the target decides how a case is run: codes on kFriend or kActor are applied as
// support, codes on kFoe as an attack. Lowering the maximum HP by 70% leaves 300 of 1000, so the
// current 400 HP have to drop to 300 as well.
const Case kCases[] = {
    // Healing
    {SkillCode::extra_percent_heal, kFriend, {.power = 20}, hp<kFriend>, 600},
    {SkillCode::ep_recovery, kFriend, {.power = 20}, ep<kFriend>, 500},
    {SkillCode::hp_and_ep_recovery, kFriend, {.power = 20, .param1 = 10}, ep<kFriend>, 400},
    {SkillCode::revival, kFriend, {.power = 25}, hp<kFriend>, 250, defeat_friend},
    {SkillCode::ailment_cure, kFriend, {}, stat<kFriend>, 0, poison_friend},
    {SkillCode::ailment_cure, kFriend, {}, stat<kFriend>, 0, seal_friend},
    {SkillCode::ailment_cure_and_resistance, kFriend, {}, stat<kFriend>, 0, seal_friend},
    {SkillCode::random_debuff_removal,
     kFriend,
     {},
     change<kFriend, stat_id::def>,
     0,
     lower_defence},
    {SkillCode::full_restoration_at_1_hp, kFriend, {}, hp<kFriend>, 1000},
    // Raised stats and other states
    {SkillCode::atk_buff, kFriend, {.power = 15}, change<kFriend, stat_id::atk>, 15},
    {SkillCode::atk_and_mnd_buff, kFriend, {.param1 = 30}, change<kFriend, stat_id::mnd>, 30},
    {SkillCode::buff_copy, kFriend, {}, change<kFriend, stat_id::def>, 15, raise_actor},
    {SkillCode::all_stats_buff_for_hp, kFriend, {.param1 = 30, .param3 = 10}, hp<kFriend>, 300},
    {SkillCode::berserk, kFriend, {}, speed<kFriend>, 140},
    {SkillCode::berserk, kFriend, {}, speed<kFriend>, 100, enrage_friend},
    {SkillCode::auto_revival,
     kFriend,
     {.param1 = kHalf},
     [](const GameLib& app) { return std::int64_t{app.btl_chr_rerays_value[kFriend]}; },
     kHalf},
    {SkillCode::energy_mirror,
     kFriend,
     {.param1 = 3, .param3 = 100},
     [](const GameLib& app) {
         // Only this one bit is kept, so other flags in the word can't disturb the comparison.
         return std::int64_t{app.btl_chr_flg2[kFriend] & battler_flag2::energy_mirror};
     },
     battler_flag2::energy_mirror},
    {SkillCode::ally_cover,
     kFriend,
     {.param1 = 3, .param3 = 1},
     [](const GameLib& app) {
         return std::int64_t{app.btl_chr_flg[kFriend] & battler_flag::covers_all};
     },
     battler_flag::covers_all},
    // The order of turns
    {SkillCode::immediate_turn, kFriend, {}, wait<kFriend>, -1},
    {SkillCode::immediate_turn, kActor, {}, wait<kActor>, 1000},
    {SkillCode::turn_delay,
     kFoe,
     {},
     [](const GameLib& app) {
         // The average is computed when the check runs, so the comparison itself is the result and
         // 1 is expected. The wait is set to 0 before, which makes the delay the only source of
         // the new value.
         return std::int64_t{app.btl_act_que_time_cnt[kFoe] == average_turn_length(app)};
     },
     1,
     [](GameLib& app) { app.btl_act_que_time_cnt[kFoe] = 0; }},
    // Ailments and lowered stats
    {SkillCode::poison,
     kFoe,
     {.param1 = kSure},
     [](const GameLib& app) { return std::int64_t{app.btl_poison_set_chr[kFoe]}; },
     kActor},
    {SkillCode::agl_debuff, kFoe, {.param1 = 15}, change<kFoe, stat_id::agl>, -15},
    {SkillCode::atk_and_agl_debuff, kFoe, {.param1 = 30}, change<kFoe, stat_id::atk>, -30},
    {SkillCode::buff_reversal, kFoe, {}, change<kFoe, stat_id::atk>, -15, raise_foe},
    {SkillCode::own_buffs_as_debuffs, kFoe, {}, change<kFoe, stat_id::def>, -15, raise_actor},
    {SkillCode::buff_steal, kFoe, {}, change<kActor, stat_id::atk>, 15, raise_foe},
    {SkillCode::buff_removal, kFoe, {}, change<kFoe, stat_id::atk>, 0, raise_foe},
    // Life and energy
    {SkillCode::hp_reduction_to_1, kFoe, {}, hp<kFoe>, 1},
    {SkillCode::hp_and_ep_reduction_to_1, kFoe, {}, ep<kFoe>, 1},
    {SkillCode::max_hp_reduction, kFoe, {.param1 = 70}, hp<kFoe>, 300},
    {SkillCode::max_hp_reduction_to_1, kFoe, {}, hp<kFoe>, 1},
    {SkillCode::ep_loss, kFoe, {.power = kSure, .param1 = kHalf}, ep<kFoe>, 150},
    {SkillCode::hp_exchange_with_target,
     kFoe,
     {},
     hp<kActor>,
     900,
     [](GameLib& app) { app.btl_chr_hp[kFoe] = app.btl_chr_hp_write[kFoe] = 900; }},
    {SkillCode::target_hp_ep_swap, kFoe, {}, hp<kFoe>, 300},
    // Places and elements
    {SkillCode::element_change,
     kFoe,
     {.param3 = element::earth},
     [](const GameLib& app) { return std::int64_t{app.btl_emy_zoku[0]}; },
     element::earth},
};

TEST_F(EffectCodes, EveryCodeHasItsEffect) {
    for (const Case& one : kCases) {
        SCOPED_TRACE(testing::Message() << "code " << static_cast<int>(one.code));
        // Starts a new battle for each case, as the changes made by one code would falsify the
        // starting values of the next.
        SetUp();
        if (one.before) one.before(app);
        EXPECT_TRUE(apply(one.code, one.target, one.row, one.target != kFoe));
        EXPECT_EQ(one.look(app), one.expected);
    }
}

// The target is a party member, but the code is applied as part of an attacking skill, since that
// is where it is supported.
TEST_F(EffectCodes, BattlerSentToTheBackRowStaysThere) {
    constexpr int kBack = 2;
    app.btl_chr_pos[kFriend] = 0;
    // An area number is the column plus the row times kPartyColumns, so this is the column kFriend
    // in row 0.
    app.btl_chr_area[kFriend] = kFriend;
    EXPECT_TRUE(apply(SkillCode::push_to_back_row, kFriend, {}, false));
    EXPECT_EQ(app.btl_chr_pos[kFriend], kBack);
    // Uses the area after the push. The stored coordinates have to belong to the new place, not to
    // the one the battler left.
    const Vec3 position = GetBtlchrPosData(app, app.btl_chr_area[kFriend]);
    EXPECT_FLOAT_EQ(app.btl_chr_pos_dat[kFriend][0], position.x);
    EXPECT_EQ(app.btl_chr_area[kFriend], kFriend + kBack * kPartyColumns);
}

/// Every state with a turn counter ends eventually.
TEST_F(EffectCodes, TimedStatesEnd) {
    // Each number below 760 is tried as a code, and those without a handler are skipped. The
    // states get 3 as their first parameter, so 20 turns leave plenty of time for them to end.
    constexpr int kCodes = 760, kTurns = 20;
    for (int code = 0; code < kCodes; ++code) {
        for (const int target : {kActor, kFriend, kFoe}) {
            SetUp();
            if (!apply(SkillCode{code}, target, {.param1 = 3, .param2 = 1}, target != kFoe))
                continue;
            set_actor(target);
            for (int turn = 0; turn < kTurns; ++turn) {
                app.btl_pha = battle_phase::status_check;
                // The check works in steps across several calls. It has to begin with its first
                // step again in each turn.
                app.btlStatusChkPha = app.active_taiki[target] = 0;
                app.IsBtlNotMahiKouka = false;
                // Calls the check until it moves on to another phase. The limit keeps a check that
                // doesn't finish from hanging the test.
                for (int i = 0; i < 20 && app.btl_pha == battle_phase::status_check; ++i) {
                    BtlStatusChk(app);
                }
            }
            // The loop variable hides the name `counter`, but before `::` the language looks only
            // for scopes, so counter::thorns still means the constant.
            for (int counter = 0; counter < counter::thorns; ++counter) {
                if (counter == counter::isolated) continue;  // doesn't count turns
                const int end = app.btl_stat_chk_max_cnt[target][counter];
                // A counter that ran out has a maximum of 0. Permanent states are accepted, as
                // they aren't meant to end by counting.
                EXPECT_TRUE(end == 0 || end == kPermanent)
                    << "code " << code << ", counter " << counter << ", target " << target;
            }
        }
    }
}

/// Whatever values a skill has, HP stay between 0 and their maximum, and changes of stats stay
/// within 100.
TEST_F(EffectCodes, HpAndStatsStayInRange) {
    constexpr int kCodes = 760;
    for (int code = 0; code < kCodes; ++code) {
        // The variant serves as power and as param3, with values at both ends of a percentage.
        for (const int variant : {0, 1, 97, 98, 99, 100}) {
            for (const int target : {kActor, kFriend, kFoe}) {
                SetUp();
                const SkillRow row{
                    .power = variant, .param1 = kHalf, .param2 = 1, .param3 = variant};
                // This variant also covers a target whose maximum EP are 0, where a share of the
                // maximum is nothing.
                if (variant == 1) app.btl_chr_sp[target] = app.btl_chr_sp_max[target] = 0;
                // Both kinds are applied to the same battle without a reset, so the second one
                // starts from whatever the first one left behind.
                for (const bool supports : {true, false})
                    apply(SkillCode{code}, target, row, supports);
                SCOPED_TRACE(testing::Message() << "code " << code << ", variant " << variant
                                                << ", target " << target);
                // Checks all battlers and not just the target, since effects such as an exchange
                // of HP also change the actor.
                for (int idx = 0; idx < app.btl_chr_max; ++idx) {
                    const int left = app.btl_chr_hp[idx], most = app.btl_chr_hp_max[idx];
                    ASSERT_TRUE(left >= 0 && left <= std::max(0, most)) << left << " of " << most;
                    // A battler whose HP are 0 must have 0 in the counterpart too, otherwise the
                    // two would disagree about who has fallen.
                    ASSERT_TRUE(left > 0 || app.btl_chr_hp_write[idx] == 0) << "fell " << idx;
                    ASSERT_LE(std::abs(stat_change(app, idx, stat_id::atk)), 100);
                }
            }
        }
    }
}

TEST_F(EffectCodes, EnemyWithAnInterruptedSkillAttacksNext) {
    // A reference, so the checks below see what the effect and the planning write into the plan.
    auto& plan = app.btl_emy_act_keep[0];
    plan[enemy_plan::action] = action::skill;
    ASSERT_TRUE(apply(SkillCode::plan_disruption, kFoe, {.param1 = 100}, false));
    // Planning again must not bring the skill back: the plan has to remain an attack.
    plan_enemy_actions(app);  // as at the start of another battler's turn
    EXPECT_EQ(plan[enemy_plan::action], action::attack);
    app.monster_dat_tbl[0][enemy_row::skill_set] = 1;
    // All entries hold the same skill, so it doesn't matter which one the enemy picks.
    app.btl_emy_skill[0].fill(kPartySkills);
    // The interruption costs exactly one action: the first call still gives an attack, the second
    // one a skill again.
    for (const int expected : {action::attack, action::skill}) {
        app.skill_fore_use_flg[0] = 1;  // normally makes the enemy use its fifth skill
        BtlEmyActionSet(app, kFoe, false);
        EXPECT_EQ(app.btlAction, expected);
    }
}

}  // namespace
