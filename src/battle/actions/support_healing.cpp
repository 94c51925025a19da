// Support skill effects that heal, revive and cure.

#include <algorithm>
#include <array>

#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/overkill.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

int target_max_hp(const SkillEffect& effect) { return effect.app.btl_chr_hp_max[effect.target]; }
int target_max_ep(const SkillEffect& effect) { return effect.app.btl_chr_sp_max[effect.target]; }
// Any HP value below 1 counts as defeated, including negative ones.
bool is_target_defeated(const SkillEffect& effect) {
    return effect.app.btl_chr_hp[effect.target] < 1;
}
// True if at least one of the given bits is set, not necessarily all of them.
bool target_has_status(const SkillEffect& effect, int bits) {
    return effect.app.btl_chr_stat[effect.target] & bits;
}
void cure_status(const SkillEffect& effect, int bits) {
    BtlStatusFlgOff(effect.app, effect.target, bits);
}
void cure_all_ailments(const SkillEffect& effect) { BtlIjouReset(effect.app, effect.target); }
void reset_lowered_stats(const SkillEffect& effect) {
    BtlBadStatusClear(effect.app, effect.target);
}

/// Returns a random number from 0 to `max`.
int random_up_to(const SkillEffect& effect, int max) {
    // The range includes `max`: 20 gives a remainder of 21, so 0 to 20. Raising negative values to
    // 0 keeps the divisor at 1 or more, so a `max` of -1 simply returns 0.
    return srnd(effect.app) % (std::max(0, max) + 1);
}

/// Returns the percentage that a skill heals: its power, its power plus a random bonus, or its
/// first parameter.
int heal_percent(const SkillEffect& effect) {
    // These are marker values of `param3`, not percentages. With a power of 30 and a `param1` of
    // 20, marker 99 gives 30 to 50, marker 100 gives 20, and anything else gives 30.
    constexpr int kAddsRandomBonus = 99, kUsesFirstParameter = 100;
    if (effect.skill.param3 == kAddsRandomBonus)
        return effect.skill.power + random_up_to(effect, effect.skill.param1);
    return effect.skill.param3 == kUsesFirstParameter ? effect.skill.param1 : effect.skill.power;
}

// The bonus is a percentage that belongs to the healer, not to the target. The product is computed
// in 64 bits before the division, which drops fractions: 250 with a bonus of 15 becomes 250 + 3750
// / 100 = 287.
std::int64_t with_healing_bonus(const SkillEffect& effect, std::int64_t amount) {
    return amount + amount * BtlHealPowUpValue(effect.app, effect.actor) / 100;
}

/// Whether a skill that heals and cures only cures. Its power is a flag for this.
bool only_cures(const SkillEffect& effect) {
    return IsSkillFlgSame(effect.app.selectSkillIdx, SkillCode::heal_and_cure) &&
           effect.skill.power != 0;
}

int mnd_based_healing(const SkillEffect& effect) {
    return heal_hp_damage_get(effect.app, effect.app.selectSkillIdx, effect.actor, effect.target);
}

/// The amount of healing for skills that don't use the usual formula (the user's MND times the
/// skill's power), by effect code.
struct HealFormula {
    SkillCode code;
    // A plain function pointer is enough because the lambdas below capture nothing. This also lets
    // the table be `constexpr`.
    int (*amount)(const SkillEffect& effect);
};
// Amounts here don't include the healing bonus yet. `apply_skill_healing` adds it afterwards, so a
// formula that added it too would count it twice.
constexpr HealFormula kHealFormulas[] = {
    {SkillCode::fixed_heal, [](const SkillEffect& effect) { return effect.skill.power; }},
    {SkillCode::heal_by_own_max_hp,
     [](const SkillEffect& effect) {
         // Based on the max HP of the user, unlike the other percentage formulas, which use the
         // target's.
         return BtlHpCalc(effect.app.btl_chr_hp_max[effect.actor], effect.skill.power);
     }},
    {SkillCode::percent_heal,
     [](const SkillEffect& effect) {
         return BtlHpCalc(target_max_hp(effect), heal_percent(effect));
     }},
    {SkillCode::random_heal,
     [](const SkillEffect& effect) {
         // The 1 is added after the roll so that the skill never heals 0 percent. A `param1` of 50
         // rolls 0 to 49 and gives 1 to 50 percent.
         const int max_percent = effect.skill.param1;
         return BtlHpCalc(target_max_hp(effect), 1 + random_up_to(effect, max_percent - 1));
     }},
    {SkillCode::full_heal, target_max_hp},
    {SkillCode::heal_and_cure,
     [](const SkillEffect& effect) { return only_cures(effect) ? 0 : target_max_hp(effect); }},
    {SkillCode::heal_per_companion,
     [](const SkillEffect& effect) {
         // With a power of 20, a `param1` of 10 and a count of 3, the target regains 20 + 30 = 50
         // percent.
         const int companion_bonus = effect.skill.param1 * BtlPlyHitogataCountGet(effect.app);
         return BtlHpCalc(target_max_hp(effect), effect.skill.power + companion_bonus);
     }},
    {SkillCode::full_restoration, target_max_hp},
    {SkillCode::heal_with_ep_recovery,
     [](const SkillEffect& effect) {
         // For this skill, `param1` is the percentage of HP and `param2` the percentage of EP,
         // which `restore_ep_after_healing` uses.
         return BtlHpCalc(target_max_hp(effect), effect.skill.param1);
     }},
};

// The first matching code wins. A skill without an entry falls back to the MND formula, so a new
// skill needs an entry only if it heals differently.
int heal_amount(const SkillEffect& effect) {
    for (const HealFormula& heal : kHealFormulas) {
        if (IsSkillFlgSame(effect.app.selectSkillIdx, heal.code)) return heal.amount(effect);
    }
    return mnd_based_healing(effect);
}

/// Cures the ailments of the target and resets its lowered stats if the healing skill also does
/// this.
void cure_before_healing(const SkillEffect& effect) {
    // A full restoration cures ailments and resets lowered stats. A skill that heals and cures
    // does the same if its power is 0. With any other power it cures ailments but leaves lowered
    // stats, and its formula returns 0 HP.
    const int skill = effect.app.selectSkillIdx;
    const bool restores_fully = IsSkillFlgSame(skill, SkillCode::full_restoration),
               cures = IsSkillFlgSame(skill, SkillCode::heal_and_cure);
    if (restores_fully || cures) cure_all_ailments(effect);
    if (restores_fully || (cures && !only_cures(effect))) reset_lowered_stats(effect);
}

/// Revives the target. The percentage of HP is determined by equipment or by the skill.
void revive_target(const SkillEffect& effect) {
    const int gear_percent = effect.gear_bonus(GearEffect::full_hp_revival),
              healing_bonus = effect.gear_bonus(GearEffect::healing_bonus) +
                              effect.gear_bonus(GearEffect::healing_and_ep_refund_bonus);
    // A percentage from equipment replaces that of the skill, and the healing bonuses are then
    // ignored. Otherwise they scale the power: 50 with a bonus of 30 gives 50 * 130 / 100 = 65
    // percent. The limit below matters for cases such as 80 with a bonus of 50, which would give
    // 120.
    const int percent =
        gear_percent ? gear_percent : effect.skill.power * (100 + healing_bonus) / 100;
    BtlRevivalSet(effect.app, effect.target, std::min(percent, 100));
    if (IsBtlEffectDrawOk(effect.app)) BtlMessageClear(effect.app);
    // The stat increase belongs to the revival effect of the equipment, so a revival by the
    // skill's own percentage doesn't get it.
    if (gear_percent) BtlAllParameterUpSet(effect.app, effect.target, kStatStep, effect.wait);
}

void apply_revival(SkillEffect& effect) {
    // Both are marker values of `param3`, so one skill can either refill EP or hasten the target,
    // but not both.
    constexpr int kFullEp = 99, kHastens = 98;
    GameLib& app = effect.app;
    const int idx = effect.target;
    // Reviving a living target counts as a miss and changes nothing else.
    if (!is_target_defeated(effect)) {
        app.attack_hit_flg = false;
        return;
    }
    effect.mark_as_hit();
    // Equipment and the skill's additional effects only apply to other battlers of the party.
    if (!IsBtlChr(app, idx) || idx == effect.actor) {
        BtlRevivalSet(app, idx, effect.skill.power);
        if (IsBtlEffectDrawOk(app)) BtlMessageClear(app);
        return;
    }
    revive_target(effect);
    if (effect.skill.param3 == kFullEp) {
        // EP is held in several places that must agree: both battle arrays and, for a battler with
        // a character index, the saved value. Updating only some of them would leave different
        // amounts behind.
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = target_max_ep(effect);
        const int character = GetCharaID(app, idx);
        if (character >= 0) set(app, saved::ep[character], target_max_ep(effect));
    }
    if (effect.skill.param3 == kHastens) BtlKasokuSet(app, idx, effect.skill.param1);
}

/// Cures all ailments of the target and makes it resistant to them.
void cure_and_give_resistance(SkillEffect& effect) {
    // The ailments must be read before the cure, which clears the bits that the resistance is
    // derived from. A target without ailments gets no message.
    const int ailments = effect.app.btl_chr_stat[effect.target] & ailment::curable;
    if (ailments) effect.show_message(message::ailments_healed_and_resisted);
    effect.app.btl_chr_flg3[effect.target] |= GetIjyouTaiseiFlg(ailments);
    cure_all_ailments(effect);
}

/// Resets one of the target's lowered stats, picked at random.
void reset_random_lowered_stat(SkillEffect& effect) {
    // Collects the stats that are lowered, then picks one of them with equal weight. The mask with
    // `lowered_stats` keeps stats that are only raised out of the list. There is room for every
    // stat, so the array can't overflow.
    int candidates[stat_id::count], count = 0;
    for (int stat = 0; stat < stat_id::count; ++stat) {
        if (target_has_status(effect, stat_change_flags(stat) & ailment::lowered_stats))
            candidates[count++] = stat;
    }
    effect.mark_as_hit();
    // The skill still counts as a hit if nothing is lowered, but it must stop here because a
    // remainder by 0 is undefined.
    if (count == 0) return;
    set_stat_change(effect.app, effect.target, candidates[srnd(effect.app) % count], 0);
    effect.show_message(message::one_lowering_healed);
}

// Does nothing at all, not even a message, if the skill has no ailment to cure. The paralysis
// branch needs an exact match, and any other value goes on to the poison steps.
void cure_poison_or_paralysis(SkillEffect& effect) {
    const int ailments = cured_ailments(effect.skill);
    if (!ailments) return;
    if (ailments == ailment::paralysis) {
        cure_status(effect, ailment::paralysis);
        return effect.show_message(message::paralysis_healed, 90);
    }
    // Severe poison takes two uses: the first turns it into normal poison and returns, the second
    // finds only normal poison and cures it. Without the return, one use would do both.
    if (target_has_status(effect, ailment::severe_poison)) {  // make it normal poison
        effect.app.btl_chr_stat[effect.target] &= ~ailment::severe_poison;
        BtlStatFlgSet(effect.app, effect.target, ailment::poison);
        return effect.show_message(message::severe_poison_eased, 90);
    }
    cure_status(effect, ailment::poison);
    effect.show_message(message::poison_healed, 90);
}

void heal_or_revive(SkillEffect& effect) {
    constexpr int kIntervalFrames = 16, kNoPercentage = 0;
    // The amount is computed before the branch because both cases use it: as the HP of a revived
    // target, or as healing for a living one. For the revival, the percentage is 0 and the fixed
    // amount is passed instead.
    const std::int64_t amount = with_healing_bonus(effect, mnd_based_healing(effect));
    effect.mark_as_hit();
    if (is_target_defeated(effect)) {
        BtlRevivalSet(effect.app, effect.target, kNoPercentage, static_cast<int>(amount));
        return;
    }
    effect.heal_hp(amount);
    SetOverHealDamUpValue(effect.app, effect.target, amount);
    effect.wait += kIntervalFrames;
}

constexpr int kNumberIntervalFrames = 20;  ///< frames between two healing numbers

// The handlers call `mark_as_hit` themselves where the effect counts as a hit. Those that show
// numbers add to `effect.wait`, which delays what follows so that the numbers don't appear at the
// same time.
constexpr EffectHandler kHealingHandlers[] = {
    {SkillCode::revival_or_heal, heal_or_revive},
    {SkillCode::extra_percent_heal,
     [](SkillEffect& effect) {
         effect.heal_hp(
             with_healing_bonus(effect, BtlHpCalc(target_max_hp(effect), heal_percent(effect))));
         effect.mark_as_hit();
         effect.wait += kNumberIntervalFrames;
     }},
    {SkillCode::ep_recovery,
     [](SkillEffect& effect) {
         // Here, 100 in `param3` asks for the random bonus, whereas `heal_percent` uses 99 for
         // this and gives 100 another meaning. The bonus ends one below `param2`: a power of 10
         // and a `param2` of 11 give 10 to 20 percent.
         constexpr int kAddsRandomBonus = 100;
         const int random_bonus = effect.skill.param3 == kAddsRandomBonus
                                      ? random_up_to(effect, effect.skill.param2 - 1)
                                      : 0;
         effect.heal_ep(with_healing_bonus(
             effect, BtlHpCalc(target_max_ep(effect), effect.skill.power + random_bonus)));
         effect.mark_as_hit();
         effect.wait += kNumberIntervalFrames;
     }},
    {SkillCode::hp_and_ep_recovery,
     [](SkillEffect& effect) {
         // HP uses the power and EP uses `param1`. The EP number appears 20 frames after the HP
         // number, so the total wait grows by 40, one interval for each.
         effect.heal_hp(
             with_healing_bonus(effect, BtlHpCalc(target_max_hp(effect), effect.skill.power)));
         effect.heal_ep(
             with_healing_bonus(effect, BtlHpCalc(target_max_ep(effect), effect.skill.param1)),
             kNumberIntervalFrames);
         effect.mark_as_hit();
         effect.wait += 2 * kNumberIntervalFrames;
     }},
    {SkillCode::member_ep_recovery,
     [](SkillEffect& effect) {
         // Summoned companions are skipped before the hit is marked, so they cause neither a hit
         // nor a delay. The others regain a plain percentage without the healing bonus.
         if (is_summoned(effect.app, effect.target)) return;
         effect.heal_ep(BtlHpCalc(target_max_ep(effect), effect.skill.param1));
         effect.mark_as_hit();
         effect.wait += kNumberIntervalFrames;
     }},
    {SkillCode::heal_by_own_max_hp,
     [](SkillEffect& effect) {
         // This code also has an entry in `kHealFormulas`, which takes the power as a percentage
         // of the user's max HP. This handler takes `param1` as a percentage of the target's max
         // HP instead.
         effect.heal_hp(BtlHpCalc(target_max_hp(effect), effect.skill.param1));
         effect.mark_as_hit();
     }},
    {SkillCode::cure_and_percent_heal,
     [](SkillEffect& effect) {
         constexpr int kHealingFrames = 28;
         cure_all_ailments(effect);
         // Once the user has used the skill often enough, it also resets lowered stats.
         const int uses = SkillUseCountGetChr(effect.app, GetCharaID(effect.app, effect.actor),
                                              effect.app.selectSkillIdx);
         const int required_uses = effect.skill.param3;
         // The limit is inclusive: if `param3` is 30, a count of 29 only cures ailments, and a
         // count of 30 also resets lowered stats.
         if (uses >= required_uses) reset_lowered_stats(effect);
         effect.heal_hp(BtlHpCalc(target_max_hp(effect), effect.skill.power));
         effect.mark_as_hit();
         effect.wait += kHealingFrames;
     }},
    {SkillCode::ailment_and_debuff_removal_with_heal,
     [](SkillEffect& effect) {
         reset_lowered_stats(effect);
         cure_all_ailments(effect);
         constexpr int kHealsFully = 1;
         // The power is a switch here, not a percentage: 1 heals fully, and any other value only
         // cures.
         if (effect.skill.power == kHealsFully) effect.heal_hp(target_max_hp(effect));
         effect.mark_as_hit();
         effect.show_message(message::ailments_and_weakness_healed);
         // Sets the wait instead of adding to it, so any wait collected earlier is dropped.
         effect.wait = 16;
     }},
    {SkillCode::revival, apply_revival},
    {SkillCode::revival_or_cure,
     [](SkillEffect& effect) {
         effect.mark_as_hit();
         // A defeated target is only revived. The random cure is for living targets.
         if (is_target_defeated(effect)) return revive_target(effect);
         BtlIjouRandamReset(effect.app, effect.target);
     }},
    {SkillCode::poison_paralysis_and_sleep_cure,
     [](SkillEffect& effect) {
         cure_status(effect, ailment::severe_poison | ailment::poison | ailment::paralysis |
                                 ailment::sleep);
         effect.mark_as_hit();
         effect.show_message(message::poison_paralysis_sleep_healed);
     }},
    {SkillCode::debuff_removal_with_cure,
     [](SkillEffect& effect) {
         reset_lowered_stats(effect);
         // The power only acts as a switch here: any value except 0 also cures ailments and
         // selects the message that mentions both.
         if (effect.skill.power) cure_all_ailments(effect);
         effect.mark_as_hit();
         effect.show_message(effect.skill.power ? message::ailments_and_lowerings_healed
                                                : message::lowerings_healed);
     }},
    {SkillCode::ailment_cure,
     [](SkillEffect& effect) {
         cure_all_ailments(effect);
         effect.mark_as_hit();
         effect.show_message(message::ailments_healed);
     }},
    {SkillCode::ailment_and_debuff_removal,
     [](SkillEffect& effect) {
         reset_lowered_stats(effect);
         cure_all_ailments(effect);
         effect.mark_as_hit();
         effect.show_message(message::ailments_and_lowerings_healed);
     }},
    {SkillCode::ailment_cure_and_resistance, cure_and_give_resistance},
    {SkillCode::random_ailment_cure,
     [](SkillEffect& effect) {
         effect.mark_as_hit();
         BtlIjouRandamReset(effect.app, effect.target);
     }},
    {SkillCode::random_debuff_removal, reset_random_lowered_stat},
    {SkillCode::debuff_removal,
     [](SkillEffect& effect) {
         // Marked before the check, so a target without lowered stats still counts as hit, but
         // gets no message.
         effect.mark_as_hit();
         if (!target_has_status(effect, ailment::lowered_stats)) return;
         reset_lowered_stats(effect);
         effect.show_message(message::lowerings_healed);
     }},
    {SkillCode::poison_or_paralysis_cure, cure_poison_or_paralysis},
    {SkillCode::full_restoration_at_1_hp,
     [](SkillEffect& effect) {
         constexpr int kEpDelayFrames = 16;
         cure_all_ailments(effect);
         reset_lowered_stats(effect);
         effect.heal_hp(target_max_hp(effect));
         // The EP number follows 16 frames after the HP number, and the wait grows by 32 to leave
         // the same time after it.
         effect.heal_ep(target_max_ep(effect), kEpDelayFrames);
         effect.wait += 2 * kEpDelayFrames;
     }},
};

constexpr int kFramesAfterHealing = 16;

// Relies on `apply_skill_healing` having set `effect.wait` to 16, which places the EP number after
// the HP number. The 16 added at the end makes it 32. The healing bonus doesn't apply to EP here.
void restore_ep_after_healing(SkillEffect& effect) {
    constexpr int kEpFrames = 40;
    BtlDamageReqCtrl(effect.app, effect.target,
                     {.amount = BtlHpCalc(target_max_ep(effect), effect.skill.param2),
                      .kind = damage_kind::ep,
                      .frames = kEpFrames,
                      .wait = effect.total_wait()});
    effect.wait += kFramesAfterHealing;
}

/// Raises a random stat of the target if the actor's equipment has this effect.
void raise_stat_of_healed_target(SkillEffect& effect) {
    const int amount = effect.gear_bonus(GearEffect::buff_on_heal);
    if (!amount) return;
    const int stat = BtlRandomChgStatsGet(effect.app, effect.target, StatDirection::up);
    // A result of -1 means that no stat was picked, so there is nothing to change.
    if (stat != -1) effect.change_stat(stat, amount);
}

}  // namespace

// The span refers to the static table above without copying it, and takes its size from it, so new
// entries are included automatically.
const std::span<const EffectHandler> kHealingEffects{kHealingHandlers};

// Runs the main healing of a skill on one target: cure, compute the amount, add the bonus, request
// the healing, then apply the extras that depend on it.
void apply_skill_healing(SkillEffect& effect) {
    GameLib& app = effect.app;
    // A defeated party member is only revived, with the power as the percentage. The early return
    // skips the cure, the healing and the equipment effects below.
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::full_restoration) &&
        IsBtlChr(app, effect.target) && is_target_defeated(effect)) {
        BtlRevivalSet(app, effect.target, effect.skill.power);
        BtlMessageClear(app);
        return effect.mark_as_hit();
    }
    cure_before_healing(effect);
    const std::int64_t amount = with_healing_bonus(effect, heal_amount(effect));
    const std::int64_t healed =
        BtlDamageReqCtrl_O(app, effect.target, {.amount = amount, .wait = effect.base_wait});
    app.isBtlDamageReq = true;
    app.btl_damage_point = 0;
    effect.mark_as_hit();
    // Must be set before the EP recovery below, which adds to it.
    effect.wait = kFramesAfterHealing;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::heal_with_ep_recovery))
        restore_ep_after_healing(effect);
    // Passes on the amount returned by the healing request, not the one that was asked for.
    SetOverHealDamUpValue(app, effect.target, healed);
    raise_stat_of_healed_target(effect);
}

}  // namespace seirinki
