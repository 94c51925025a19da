// Support skill effects that give states, such as guards, mirrors and covers.

#include <algorithm>

#include "battle/actions/isolation.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/flow/battlers.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTurnsFromSkill = 0;  ///< the duration in turns is the skill's parameter
constexpr int kNoCounter = -1;

/// A state that a skill gives without any special rules. If `replaces_guards` is true, it replaces
/// the target's other guards.
struct SupportState {
    SkillCode code;
    bool replaces_guards;
    TimedState state;
    int turns;
    const char* const* text = nullptr;
    int frames = 90;
};
constexpr int kSingleGuards =
    battler_flag3::energy_immune_once | battler_flag3::physical_guard_once;
constexpr SupportState kSupportStates[] = {
    {SkillCode::ignores_energy_skills,
     true,
     {counter::blocks_energy, FlagWord::flags, battler_flag::blocks_energy},
     kTurnsFromSkill,
     &message::ignores_skills_for_a_while},
    {SkillCode::ignores_blows,
     true,
     {counter::ignores_physical_hits, FlagWord::flags3, battler_flag3::physical_immune},
     kTurnsFromSkill,
     &message::ignores_blows_for_a_while},
    {SkillCode::dulls_blows,
     true,
     {counter::damage_is_one, FlagWord::flags2, battler_flag2::physical_damage_1},
     5,
     &message::dulls_blows_for_a_while},
    {SkillCode::ignores_energy,
     false,
     {counter::no_energy, FlagWord::flags3, battler_flag3::energy_immune},
     kTurnsFromSkill,
     &message::ignores_energy_for_a_while,
     60},
    {SkillCode::mirrors_blow_once,
     true,
     {counter::guard, FlagWord::flags, battler_flag::reflects_physical_hit},
     kPermanent},
    {SkillCode::guards_user_once,
     true,
     {counter::guard, FlagWord::flags3, kSingleGuards},
     kPermanent},
    {SkillCode::ignores_energy_once,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::energy_immune_once},
     kPermanent},
    {SkillCode::guards_blow_once,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::physical_guard_once},
     kPermanent},
    {SkillCode::absorbs_fire,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_fire},
     kPermanent},
    {SkillCode::absorbs_water,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_water},
     kPermanent},
    {SkillCode::absorbs_wind,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_wind},
     kPermanent},
    {SkillCode::ignores_skill_once,
     true,
     {kNoCounter, FlagWord::flags3, battler_flag3::skill_guard},
     0},
    {SkillCode::rises_next_turn,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::revives_next_turn},
     0},
    {SkillCode::sure_critical_next,
     false,
     {counter::critical, FlagWord::flags2, battler_flag2::critical},
     2},
    {SkillCode::counters,
     false,
     {counter::counters, FlagWord::flags, battler_flag::counterattacks},
     kTurnsFromSkill,
     &message::counters_blows},
    {SkillCode::ignores_ailments,
     false,
     {counter::no_ailments, FlagWord::flags, battler_flag::ailment_immune},
     kTurnsFromSkill,
     &message::ignores_ailments,
     60},
    {SkillCode::damage_heals_once,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::damage_heals},
     0,
     &message::damage_heals_once},
    {SkillCode::damage_gives_ep_once,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::damage_gives_ep},
     0,
     &message::damage_gives_ep_once},
    {SkillCode::thorns,
     false,
     {counter::thorns, FlagWord::flags, battler_flag::thorns},
     kTurnsFromSkill,
     &message::half_the_damage_returns},
    {SkillCode::reckless,
     false,
     {counter::reckless, FlagWord::flags, battler_flag::reckless},
     kTurnsFromSkill,
     &message::reckless},
    {SkillCode::cautious,
     false,
     {counter::cautious, FlagWord::flags3, battler_flag3::cautious},
     kTurnsFromSkill,
     &message::cautious},
    {SkillCode::heals_by_turn,
     false,
     {counter::heals_by_turn, FlagWord::flags3, battler_flag3::heals_each_turn},
     kTurnsFromSkill,
     &message::heals_by_turn,
     60},
    {SkillCode::next_damage,
     false,
     {counter::next_damage_up, FlagWord::flags3, battler_flag3::next_damage_up},
     kPermanent},
    {SkillCode::hurts_at_turn,
     false,
     {counter::hurt_at_turn, FlagWord::flags, battler_flag::damaged_each_turn},
     kPermanent,
     &message::hurts_at_turn},
};

constexpr TimedState kSingleMirror{counter::guard, FlagWord::flags, battler_flag::reflects_energy};

/// Gives the target a mirror that reflects energy skills, or a guard that reduces their damage to
/// 1.
void give_mirror(SkillEffect& it) {
    BtlReflectAndMukouFlgReset(it.app, it.target);
    if (it.skill.param3 == 100) {
        it.give_state({counter::mirror, FlagWord::flags2, battler_flag2::energy_mirror}, it.value);
        it.show_message(message::mirrors_skills_for_a_while, 90);
    } else {
        it.give_state({counter::damage_is_one, FlagWord::flags2, battler_flag2::energy_damage_1},
                      it.value);
        it.show_message(message::dulls_energy_attacks, 90);
    }
}

/// Gives the target a guard that reduces the damage of energy skills, physical attacks or both to
/// 1.
void reduce_damage_to_one(SkillEffect& it) {
    constexpr int kBoth = 100, kEnergy = 98, kBlows = 99;
    int& flags = it.app.btl_chr_flg2[it.target];
    if (it.skill.param3 == kBoth) {
        it.give_state({counter::damage_is_one, FlagWord::flags2,
                       battler_flag2::physical_damage_1 | battler_flag2::energy_damage_1},
                      2);
        return it.show_message(message::all_damage_is_one, 90);
    }
    bool energy = it.skill.param3 == kEnergy;
    if (it.skill.param3 != kEnergy && it.skill.param3 != kBlows) {
        energy = it.roll_chance(50);
        const bool varies = it.skill.param3 == 0 && it.roll_chance(50);
        if (varies && (flags & battler_flag2::physical_damage_1)) energy = true;
        if (varies && (flags & battler_flag2::energy_damage_1)) energy = false;
    }
    flags &= ~(battler_flag2::physical_damage_1 | battler_flag2::energy_damage_1);
    it.give_state({counter::damage_is_one, FlagWord::flags2,
                   energy ? battler_flag2::energy_damage_1 : battler_flag2::physical_damage_1},
                  5);
    it.show_message(energy ? message::energy_attacks_dulled : message::blows_dulled, 90);
    it.app.moji_time = 60;
}

/// Makes the target take hits for its allies. The duration is stored for the actor, so this only
/// works for skills that target their user.
void cover_allies(SkillEffect& it) {
    struct Cover {
        int flag, counter;
        const char* const* text;
    };
    constexpr Cover kFront{battler_flag::covers_front, counter::covers_front,
                           &message::covers_front_row};
    constexpr Cover kAll{battler_flag::covers_all, counter::covers_all, &message::covers_all};
    constexpr Cover kTwoRows{battler_flag::covers_two_rows, counter::covers_two_rows,
                             &message::covers_two_rows};
    const Cover& cover = it.skill.param3 == 1 ? kAll : it.skill.param3 == 2 ? kTwoRows : kFront;
    it.give_state({-1, FlagWord::flags, cover.flag}, 0);
    BtlStatusCounterSet(it.app, it.actor, cover.counter, it.value, it.value);
    it.show_message(*cover.text, 120);
}

/// Makes the actor take all hits for its side, and raises its DEF and MDEF.
void protect_side(SkillEffect& it) {
    GameLib& app = it.app;
    const auto share = [&](int value) {
        return static_cast<std::int16_t>(std::clamp(value * it.skill.param1 / 100, 0, 32'000));
    };
    app.btl_chr_flg[it.actor] |= battler_flag::fortress;
    app.btl_chr_def2[it.actor] = share(app.btl_chr_def[it.actor]);
    app.btl_chr_mdef2[it.actor] = share(app.btl_chr_mdef[it.actor]);
    it.mark_as_hit();
    it.show_message(message::stands_firm, 120);
}

/// Prepares the target to revive automatically when it dies. If the target already has such a
/// state, the stronger one is kept.
void prepare_target_revival(SkillEffect& it) {
    int& revival_percent = it.app.btl_chr_rerays_value[it.target];
    if (is_summoned(it.app, it.target)) {
        it.app.attack_hit_flg = false;
        return;
    }
    it.mark_as_hit();
    if (revival_percent >= it.skill.param1) return;
    it.app.btl_chr_flg3[it.target] &= ~battler_flag3::revival_prepared;
    it.app.btl_chr_flg[it.target] |= battler_flag::revival_ready;
    revival_percent = it.skill.param1;
}

constexpr EffectHandler kSupportStateHandlers[] = {
    {SkillCode::mirrors_energy, give_mirror},
    {SkillCode::dulls_attacks, reduce_damage_to_one},
    {SkillCode::mirrors_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         TimedState state = kSingleMirror;
         if (it.skill.power) state.bits |= battler_flag::reflects_physical_hit;
         it.give_state(state, kPermanent);
     }},
    {SkillCode::guards_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.mark_as_hit();
         if (it.skill.power == 0)
             it.give_state({counter::guard, FlagWord::flags3, kSingleGuards}, kPermanent);
         if (it.skill.power == 1)
             it.give_state({counter::guard, FlagWord::flags3, battler_flag3::hit_immune}, it.value);
     }},
    {SkillCode::ignores_damage,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.give_state({counter::blocks_damage, FlagWord::flags, battler_flag::blocks_damage},
                       it.skill.power ? 2 : 1);
     }},
    {SkillCode::sure_critical,
     [](SkillEffect& it) {
         if (it.skill.power) {
             it.give_state(
                 {counter::always_critical, FlagWord::flags2, battler_flag2::always_critical}, 2);
         } else {
             it.give_state({-1, FlagWord::flags2, battler_flag2::next_critical}, 0);
         }
     }},
    {SkillCode::covers_friends, cover_allies},
    {SkillCode::substitutes,
     [](SkillEffect& it) {
         it.app.isMigawariUse = true;
         it.app.btl_chr_flg[it.actor] |= battler_flag::substitute;
         it.mark_as_hit();
     }},
    {SkillCode::stands_firm, protect_side},
    {SkillCode::readies_revival, prepare_target_revival},
};

}  // namespace

bool give_support_state(SkillEffect& it) {
    const auto handler = std::ranges::find(kSupportStateHandlers, it.code, &EffectHandler::code);
    if (handler != std::end(kSupportStateHandlers)) {
        handler->apply(it);
        return true;
    }
    const auto entry = std::ranges::find(kSupportStates, it.code, &SupportState::code);
    if (entry == std::end(kSupportStates)) return false;
    if (entry->replaces_guards) BtlReflectAndMukouFlgReset(it.app, it.target);
    it.give_state(entry->state, entry->turns == kTurnsFromSkill ? it.value : entry->turns);
    if (it.code == SkillCode::next_damage) it.app.BtlNextDamUpValue[it.target] = it.skill.param1;
    if (it.code == SkillCode::hurts_at_turn) {
        it.app.HpTurnDamNum[it.target] = it.value;
        it.app.hinsiHpFlg = false;
    }
    if (entry->text) it.show_message(*entry->text, entry->frames);
    return true;
}

}  // namespace seirinki
