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

// Gives a battler the state that belongs to a skill's code. Codes that need a choice, a
// calculation or extra fields have a handler, and the rest are rows of a table that a single path
// applies. Both routes mostly end in give_state, which takes the flag bits, their counter and a
// duration, and guards that replace others clear the old ones first. This 0 in a row's turns is
// swapped for effect.value when the row is applied.
constexpr int kTurnsFromSkill = 0;  ///< the duration in turns is the skill's parameter
// Takes the place of a counter index in a TimedState whose flag has no duration, or whose counter
// is set separately, as cover_allies does.
constexpr int kNoCounter = -1;
// Has the same value as kTurnsFromSkill, so rows with it are also given effect.value as their
// duration. That has no effect as long as their counter is kNoCounter.
constexpr int kNoTurns = 0;  ///< for states without a counter, whose duration isn't used

/// A state that a skill gives without any special rules. If `replaces_guards` is true, it replaces
/// the target's other guards.
struct SupportState {
    SkillCode code;
    // Set for each row that uses counter::guard. Those states share one counter, so an older one
    // has to go before a new one starts.
    bool replaces_guards;
    TimedState state;
    int turns;
    // Points to the message variable rather than to its text, so the table can be constant and the
    // text is read when the effect is applied. Null means that no message is shown.
    const char* const* text = nullptr;
    int frames = 90;
};
// A single TimedState can carry both bits because both belong to flags3, so they share one
// counter.
constexpr int kOneTimeGuards =
    battler_flag3::energy_immune_once | battler_flag3::physical_guard_once;
// Looked up by code after kSupportStateHandlers, so a row whose code also has a handler there
// would not be reached. Add a row here if a flag, a duration and a message are enough, and a
// handler otherwise.
constexpr SupportState kSupportStates[] = {
    {SkillCode::energy_skill_block,
     true,
     {counter::blocks_energy, FlagWord::flags, battler_flag::blocks_energy},
     kTurnsFromSkill,
     &message::ignores_skills_for_a_while},
    {SkillCode::physical_immunity,
     true,
     {counter::physical_immune, FlagWord::flags3, battler_flag3::physical_immune},
     kTurnsFromSkill,
     &message::ignores_blows_for_a_while},
    {SkillCode::physical_damage_limit,
     true,
     {counter::damage_is_one, FlagWord::flags2, battler_flag2::takes_1_physical_damage},
     5,
     &message::dulls_blows_for_a_while},
    {SkillCode::energy_immunity,
     false,
     {counter::energy_immune, FlagWord::flags3, battler_flag3::energy_immune},
     kTurnsFromSkill,
     &message::ignores_energy_for_a_while,
     60},
    {SkillCode::one_time_physical_mirror,
     true,
     {counter::guard, FlagWord::flags, battler_flag::reflects_physical_hit},
     kPermanent},
    {SkillCode::one_time_self_guard,
     true,
     {counter::guard, FlagWord::flags3, kOneTimeGuards},
     kPermanent},
    {SkillCode::one_time_energy_guard,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::energy_immune_once},
     kPermanent},
    {SkillCode::one_time_physical_guard,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::physical_guard_once},
     kPermanent},
    {SkillCode::fire_absorption,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_fire},
     kPermanent},
    {SkillCode::water_absorption,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_water},
     kPermanent},
    {SkillCode::wind_absorption,
     true,
     {counter::guard, FlagWord::flags3, battler_flag3::absorbs_wind},
     kPermanent},
    {SkillCode::one_time_skill_immunity,
     true,
     {kNoCounter, FlagWord::flags3, battler_flag3::skill_immune_once},
     kNoTurns},
    {SkillCode::next_turn_buff,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::stats_rise_next_turn},
     kNoTurns},
    {SkillCode::guaranteed_critical_next_turn,
     false,
     {counter::critical, FlagWord::flags2, battler_flag2::critical},
     kThroughNextTurn},
    {SkillCode::counter_stance,
     false,
     {counter::counterattacks, FlagWord::flags, battler_flag::counterattacks},
     kTurnsFromSkill,
     &message::counters_blows},
    {SkillCode::ailment_immunity,
     false,
     {counter::ailment_immune, FlagWord::flags, battler_flag::ailment_immune},
     kTurnsFromSkill,
     &message::ignores_ailments,
     60},
    {SkillCode::next_damage_as_healing,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::damage_heals},
     kNoTurns,
     &message::damage_heals_once},
    {SkillCode::next_damage_as_ep,
     false,
     {kNoCounter, FlagWord::flags2, battler_flag2::damage_gives_ep},
     kNoTurns,
     &message::damage_gives_ep_once},
    {SkillCode::thorns,
     false,
     {counter::thorns, FlagWord::flags, battler_flag::thorns},
     kTurnsFromSkill,
     &message::half_the_damage_returns},
    {SkillCode::reckless_stance,
     false,
     {counter::reckless, FlagWord::flags, battler_flag::reckless},
     kTurnsFromSkill,
     &message::reckless},
    {SkillCode::cautious_stance,
     false,
     {counter::cautious, FlagWord::flags3, battler_flag3::cautious},
     kTurnsFromSkill,
     &message::cautious},
    {SkillCode::regeneration,
     false,
     {counter::heals_each_turn, FlagWord::flags3, battler_flag3::heals_each_turn},
     kTurnsFromSkill,
     &message::heals_by_turn,
     60},
    {SkillCode::next_damage_bonus,
     false,
     {counter::next_damage_up, FlagWord::flags3, battler_flag3::next_damage_up},
     kPermanent},
    {SkillCode::hp_loss_per_turn,
     false,
     {counter::damaged_each_turn, FlagWord::flags, battler_flag::damaged_each_turn},
     kPermanent,
     &message::hurts_at_turn},
};

constexpr TimedState kOneTimeMirror{counter::guard, FlagWord::flags, battler_flag::reflects_energy};

/// Gives the target a mirror that reflects energy skills, or a guard that reduces their damage to
/// 1.
void give_mirror(SkillEffect& effect) {
    // Has to run before give_state. Afterwards, it could clear the mirror or limit that was just
    // given.
    BtlReflectAndMukouFlgReset(effect.app, effect.target);
    constexpr int kReflects = 100;
    // Any third parameter other than 100 gives the damage limit. Both variants last for
    // effect.value turns.
    if (effect.skill.param3 == kReflects) {
        effect.give_state({counter::mirror, FlagWord::flags2, battler_flag2::energy_mirror},
                          effect.value);
        effect.show_message(message::mirrors_skills_for_a_while, 90);
    } else {
        effect.give_state(
            {counter::damage_is_one, FlagWord::flags2, battler_flag2::takes_1_energy_damage},
            effect.value);
        effect.show_message(message::dulls_energy_attacks, 90);
    }
}

/// Whether a skill limits the damage of energy skills. Otherwise, it limits that of physical
/// attacks. Some skills choose at random, and some of these are likely to choose the limit that the
/// target doesn't have yet.
bool roll_energy_limit(const SkillEffect& effect) {
    // Values of the third parameter. Any value not listed here leads to a plain 50 % choice that
    // ignores the target's current limits.
    constexpr int kPrefersOtherLimit = 0, kEnergy = 98, kPhysical = 99;
    const int variant = effect.skill.param3, flags = effect.app.btl_chr_flg2[effect.target];
    if (variant == kEnergy) return true;
    if (variant == kPhysical) return false;
    const bool random_choice = effect.roll_chance(50);
    // The second roll is made only for variant 0. For a target that has just the energy limit,
    // half of the cases pick the physical limit here and the other half follow random_choice, so
    // physical comes up 75 % of the time and energy 25 %.
    const bool chooses_other_limit = variant == kPrefersOtherLimit && effect.roll_chance(50);
    if (!chooses_other_limit) return random_choice;
    const bool has_energy_limit = flags & battler_flag2::takes_1_energy_damage,
               has_physical_limit = flags & battler_flag2::takes_1_physical_damage;
    // With just the physical limit this is true, and with the energy limit or both it is false.
    // With neither, random_choice decides, so the odds stay even.
    return !has_energy_limit && (has_physical_limit || random_choice);
}

/// Gives the target a guard that reduces the damage of energy skills, physical attacks or both to
/// 1.
void give_damage_limit(SkillEffect& effect) {
    constexpr int kBoth = 100, kTurns = 5;
    if (effect.skill.param3 == kBoth) {
        // Both bits share one counter and thus one duration, which is kThroughNextTurn here
        // instead of the five turns of a single limit.
        effect.give_state(
            {counter::damage_is_one, FlagWord::flags2,
             battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage},
            kThroughNextTurn);
        return effect.show_message(message::all_damage_is_one, 90);
    }
    // Must be rolled before the flags are cleared below, since the roll reads them to find the
    // limit that the target already has.
    const bool limits_energy = roll_energy_limit(effect);
    // Both limits use counter::damage_is_one. An old bit left in place would run on with the new
    // limit's duration, and the target would have both limits instead of one.
    effect.app.btl_chr_flg2[effect.target] &=
        ~(battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage);
    effect.give_state({counter::damage_is_one, FlagWord::flags2,
                       limits_energy ? battler_flag2::takes_1_energy_damage
                                     : battler_flag2::takes_1_physical_damage},
                      kTurns);
    effect.show_message(limits_energy ? message::energy_attacks_dulled : message::blows_dulled, 90);
    effect.app.moji_time = 60;
}

/// The state of a battler that takes hits for its allies, and the message that announces it.
struct CoverState {
    // The flag is a bit of FlagWord::flags, and the counter is the index that BtlStatusCounterSet
    // receives.
    int flag, counter;
    const char* text;
};
// Chooses the cover by the third parameter: 1 covers all allies, 2 covers two rows, and any other
// value, 0 included, covers the front row.
CoverState cover_of(const SkillRow& skill) {
    constexpr int kAllAllies = 1, kTwoRows = 2;
    switch (skill.param3) {
        case kAllAllies:
            return {battler_flag::covers_all, counter::covers_all, message::covers_all};
        case kTwoRows:
            return {battler_flag::covers_two_rows, counter::covers_two_rows,
                    message::covers_two_rows};
        default:
            return {battler_flag::covers_front, counter::covers_front, message::covers_front_row};
    }
}

/// Makes the target take hits for its allies. The duration is stored for the actor, so this only
/// works for skills that target their user.
void cover_allies(SkillEffect& effect) {
    const CoverState cover = cover_of(effect.skill);
    // Sets just the flag. The duration is stored by the next call, which is why no counter is
    // passed here.
    effect.give_state({kNoCounter, FlagWord::flags, cover.flag}, kNoTurns);
    BtlStatusCounterSet(effect.app, effect.actor, cover.counter, effect.value, effect.value);
    effect.show_message(cover.text, 120);
}

/// Makes the actor take all hits for its side, and raises its DEF and MDEF.
void protect_side(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Takes param1 percent of a stat, rounded down. A DEF of 250 with param1 at 50 gives 125. The
    // product is calculated as an int and limited to 0 to 32,000 before the cast, so the result
    // fits into 16 bits.
    const auto stat_bonus = [&](int value) {
        return static_cast<std::int16_t>(std::clamp(value * effect.skill.param1 / 100, 0, 32'000));
    };
    app.btl_chr_flg[effect.actor] |= battler_flag::fortress;
    // Assigns the bonus instead of adding to it, so repeated use doesn't accumulate. It also
    // overwrites a bonus that raise_for_battle has stored in the same field.
    app.btl_chr_def2[effect.actor] = stat_bonus(app.btl_chr_def[effect.actor]);
    app.btl_chr_mdef2[effect.actor] = stat_bonus(app.btl_chr_mdef[effect.actor]);
    effect.mark_as_hit();
    effect.show_message(message::stands_firm, 120);
}

/// Prepares the target to revive automatically when it dies. If the target already has such a
/// state, the stronger one is kept.
void prepare_target_revival(SkillEffect& effect) {
    // A reference, so that the assignment at the end changes the stored percentage.
    int& revival_percent = effect.app.btl_chr_rerays_value[effect.target];
    // Summoned battlers can't receive this state. The hit flag is cleared and nothing else
    // changes.
    if (is_summoned(effect.app, effect.target)) {
        effect.app.attack_hit_flg = false;
        return;
    }
    // Comes before the comparison, so the skill counts as a hit even if the existing state is
    // kept.
    effect.mark_as_hit();
    // An equal percentage is kept too. With 50 stored, a skill with 30 or 50 changes nothing,
    // while one with 80 replaces it.
    if (revival_percent >= effect.skill.param1) return;
    // The two revival flags are in different words, so the one for full HP has to be cleared
    // separately before the partial one is set.
    effect.app.btl_chr_flg3[effect.target] &= ~battler_flag3::will_revive_with_full_hp;
    effect.app.btl_chr_flg[effect.target] |= battler_flag::will_revive_partly;
    revival_percent = effect.skill.param1;
}

// Effects that don't fit into a table row. give_support_state searches these first and passes the
// effect on unchanged.
constexpr EffectHandler kSupportStateHandlers[] = {
    {SkillCode::energy_mirror, give_mirror},
    {SkillCode::damage_limit, give_damage_limit},
    {SkillCode::one_time_mirror,
     [](SkillEffect& effect) {
         BtlReflectAndMukouFlgReset(effect.app, effect.target);
         const bool reflects_both = effect.skill.power != 0;
         // A copy of the constant, so that the physical bit can be added for this use. Both bits
         // belong to FlagWord::flags and can share the guard counter.
         TimedState state = kOneTimeMirror;
         if (reflects_both) state.bits |= battler_flag::reflects_physical_hit;
         effect.give_state(state, kPermanent);
     }},
    {SkillCode::one_time_guard,
     [](SkillEffect& effect) {
         // Any other power removes the old guards and marks a hit, but gives no new guard.
         constexpr int kOneHit = 0, kSeveralHits = 1;  // values of the skill's power
         BtlReflectAndMukouFlgReset(effect.app, effect.target);
         effect.mark_as_hit();
         if (effect.skill.power == kOneHit)
             effect.give_state({counter::guard, FlagWord::flags3, kOneTimeGuards}, kPermanent);
         if (effect.skill.power == kSeveralHits)
             effect.give_state({counter::guard, FlagWord::flags3, battler_flag3::hit_immune},
                               effect.value);
     }},
    {SkillCode::damage_immunity,
     [](SkillEffect& effect) {
         // The duration comes from the power, not from effect.value: one turn for 0, two turns for
         // anything else.
         const int turns = effect.skill.power ? 2 : 1;
         BtlReflectAndMukouFlgReset(effect.app, effect.target);
         effect.give_state({counter::blocks_damage, FlagWord::flags, battler_flag::blocks_damage},
                           turns);
     }},
    {SkillCode::guaranteed_critical,
     [](SkillEffect& effect) {
         // The two variants use different flags. The one for turns has a counter, while the one
         // for a single attack has none.
         const bool lasts_for_turns = effect.skill.power != 0;  // as opposed to a single attack
         if (lasts_for_turns) {
             effect.give_state(
                 {counter::always_critical, FlagWord::flags2, battler_flag2::always_critical},
                 kThroughNextTurn);
         } else {
             effect.give_state({kNoCounter, FlagWord::flags2, battler_flag2::next_critical},
                               kNoTurns);
         }
     }},
    {SkillCode::ally_cover, cover_allies},
    {SkillCode::damage_sharing,
     [](SkillEffect& effect) {
         // This flag is shared by the whole battle, so the bit in the actor's own flags is what
         // tells which battler it is.
         effect.app.isMigawariUse = true;
         effect.app.btl_chr_flg[effect.actor] |= battler_flag::substitute;
         effect.mark_as_hit();
     }},
    {SkillCode::fortress, protect_side},
    {SkillCode::auto_revival, prepare_target_revival},
};

}  // namespace

// Returns whether the skill's code belongs to this group. If it is in neither table, the effect is
// left untouched. True doesn't mean that a state was given: prepare_target_revival, for example,
// can refuse the target.
bool give_support_state(SkillEffect& effect) {
    const auto handler =
        std::ranges::find(kSupportStateHandlers, effect.code, &EffectHandler::code);
    if (handler != std::end(kSupportStateHandlers)) {
        handler->apply(effect);
        return true;
    }
    const auto entry = std::ranges::find(kSupportStates, effect.code, &SupportState::code);
    if (entry == std::end(kSupportStates)) return false;
    // The same order as in the handlers: old guards go first, so that the new state isn't cleared
    // with them.
    if (entry->replaces_guards) BtlReflectAndMukouFlgReset(effect.app, effect.target);
    // A row with a fixed number, such as 5 for physical_damage_limit, ignores effect.value.
    effect.give_state(entry->state, entry->turns == kTurnsFromSkill ? effect.value : entry->turns);
    // A TimedState has no room for an amount, so the size of the bonus is stored per battler next
    // to the state.
    if (effect.code == SkillCode::next_damage_bonus)
        effect.app.BtlNextDamUpValue[effect.target] = effect.skill.param1;
    if (effect.code == SkillCode::hp_loss_per_turn) {
        // Here effect.value is the amount stored for the HP loss, not a duration. The row itself
        // uses kPermanent.
        effect.app.HpTurnDamNum[effect.target] = effect.value;
        effect.app.hinsiHpFlg = false;
    }
    if (entry->text) effect.show_message(*entry->text, entry->frames);
    return true;
}

}  // namespace seirinki
