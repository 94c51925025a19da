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

int target_max_hp(const SkillEffect& it) { return it.app.btl_chr_hp_max[it.target]; }
int target_max_ep(const SkillEffect& it) { return it.app.btl_chr_sp_max[it.target]; }
bool is_target_defeated(const SkillEffect& it) { return it.app.btl_chr_hp[it.target] < 1; }
bool target_has_status(const SkillEffect& it, int bits) {
    return it.app.btl_chr_stat[it.target] & bits;
}
void cure_status(const SkillEffect& it, int bits) { BtlStatusFlgOff(it.app, it.target, bits); }
void cure_all_ailments(const SkillEffect& it) { BtlIjouReset(it.app, it.target, false); }
void reset_lowered_stats(const SkillEffect& it) { BtlBadStatusClear(it.app, it.target); }

/// Returns a random number from 0 to `max`.
int random_up_to(const SkillEffect& it, int max) { return srnd(it.app) % (std::max(0, max) + 1); }

/// Returns the percentage that a skill heals: its power, its power plus a random bonus, or its
/// first parameter.
int heal_percent(const SkillEffect& it) {
    if (it.skill.param3 == 99) return it.skill.power + random_up_to(it, it.skill.param1);
    return it.skill.param3 == 100 ? it.skill.param1 : it.skill.power;
}

std::int64_t with_healing_bonus(const SkillEffect& it, std::int64_t amount) {
    return amount + amount * BtlHealPowUpValue(it.app, it.actor) / 100;
}

int mnd_based_healing(const SkillEffect& it) {
    return heal_hp_damage_get(it.app, it.app.selectSkillIdx, it.actor, it.target);
}

/// Cures the target, or revives it if it is a dead party member. Used by skills that refresh
/// everybody. Returns the HP to heal, or 0 after a revival.
int revive_or_restore(const SkillEffect& it) {
    if (IsBtlChr(it.app, it.target) && is_target_defeated(it)) {
        BtlRevivalSet(it.app, it.target, it.skill.power, 0);
        BtlMessageClear(it.app);
        return 0;
    }
    reset_lowered_stats(it);
    cure_all_ailments(it);
    return target_max_hp(it);
}

/// The amount of healing for skills that don't use the usual formula (the user's MND times the
/// skill's power), by effect code.
struct HealFormula {
    SkillCode code;
    int (*amount)(const SkillEffect& it);
};
constexpr HealFormula kHealFormulas[] = {
    {SkillCode::heals_fixed_amount, [](const SkillEffect& it) { return it.skill.power; }},
    {SkillCode::heals_by_own_hp,
     [](const SkillEffect& it) {
         return BtlHpCalc(it.app.btl_chr_hp_max[it.actor], it.skill.power);
     }},
    {SkillCode::heals_share,
     [](const SkillEffect& it) { return BtlHpCalc(target_max_hp(it), heal_percent(it)); }},
    {SkillCode::heals_by_luck,
     [](const SkillEffect& it) {
         return BtlHpCalc(target_max_hp(it), 1 + random_up_to(it, it.skill.param1 - 1));
     }},
    {SkillCode::heals_wholly, target_max_hp},
    {SkillCode::heals_and_cures,
     [](const SkillEffect& it) {
         cure_all_ailments(it);
         if (it.skill.power) return 0;
         reset_lowered_stats(it);
         return target_max_hp(it);
     }},
    {SkillCode::heals_by_companions,
     [](const SkillEffect& it) {
         const int more = it.skill.param1 * BtlPlyHitogataCountGet(it.app);
         return BtlHpCalc(target_max_hp(it), it.skill.power + more);
     }},
    {SkillCode::refreshes_everybody, revive_or_restore},
    {SkillCode::heals_then_gives_ep,
     [](const SkillEffect& it) { return BtlHpCalc(target_max_hp(it), it.skill.param1); }},
};

int heal_amount(const SkillEffect& it) {
    for (const HealFormula& heal : kHealFormulas) {
        if (IsSkillFlgSame(it.app.selectSkillIdx, heal.code)) return heal.amount(it);
    }
    return mnd_based_healing(it);
}

/// Revives the target. The percentage of HP is determined by equipment or by the skill.
void revive_target(const SkillEffect& it) {
    const int own = it.gear_bonus(GearEffect::revives_wholly), power = it.skill.power;
    const int percent = own ? own
                            : power + power *
                                          (it.gear_bonus(GearEffect::heals_more) +
                                           it.gear_bonus(GearEffect::gives_more)) /
                                          100;
    BtlRevivalSet(it.app, it.target, std::min(percent, 100), 0);
    if (IsBtlEffectDrawOk(it.app)) BtlMessageClear(it.app);
    if (own) BtlAllParameterUpSet(it.app, it.target, kStatStep, it.wait);
}

void apply_revival(SkillEffect& it) {
    constexpr int kFullEp = 99, kHastens = 98;
    GameLib& app = it.app;
    const int idx = it.target;
    if (!is_target_defeated(it)) {
        app.attack_hit_flg = false;
        return;
    }
    it.mark_as_hit();
    if (!IsBtlChr(app, idx) || idx == it.actor) {
        BtlRevivalSet(app, idx, it.skill.power, 0);
        if (IsBtlEffectDrawOk(app)) BtlMessageClear(app);
        return;
    }
    revive_target(it);
    if (it.skill.param3 == kFullEp) {
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = target_max_ep(it);
        const int character = GetCharaID(app, idx);
        if (character >= 0) set(app, saved::ep[character], target_max_ep(it));
    }
    if (it.skill.param3 == kHastens) BtlKasokuSet(app, idx, it.skill.param1);
}

/// Cures all ailments of the target and makes it resistant to them.
void cure_and_resist(SkillEffect& it) {
    const int suffered = it.app.btl_chr_stat[it.target] & ailment::curable;
    if (suffered) it.show_message(message::ailments_healed_and_resisted);
    it.app.btl_chr_flg3[it.target] |= GetIjyouTaiseiFlg(suffered);
    cure_all_ailments(it);
}

/// Resets one of the target's lowered stats, picked at random.
void reset_random_lowered_stat(SkillEffect& it) {
    int lowered[stat::count], count = 0;
    for (int stat = 0; stat < stat::count; ++stat) {
        if (target_has_status(it, stat_change_flags(stat) & ailment::lowered_stats))
            lowered[count++] = stat;
    }
    it.mark_as_hit();
    if (count == 0) return;
    set_stat_change(it.app, it.target, lowered[srnd(it.app) % count], 0);
    it.show_message(message::one_lowering_healed);
}

void cure_poison_or_paralysis(SkillEffect& it) {
    if (it.skill.param1 == 2) {
        cure_status(it, ailment::paralysis);
        return it.show_message(message::paralysis_healed, 90);
    }
    if (it.skill.param1 != 1) return;
    if (target_has_status(it, ailment::severe_poison)) {
        it.app.btl_chr_stat[it.target] &= ~ailment::severe_poison;
        BtlStatFlgSet(it.app, it.target, ailment::poison);
        return it.show_message(message::severe_poison_eased, 90);
    }
    cure_status(it, ailment::poison);
    it.show_message(message::poison_healed, 90);
}

void heal_or_revive(SkillEffect& it) {
    constexpr int kIntervalFrames = 16;
    const std::int64_t amount = with_healing_bonus(it, mnd_based_healing(it));
    it.mark_as_hit();
    if (is_target_defeated(it)) {
        BtlRevivalSet(it.app, it.target, 0, static_cast<int>(amount));
        return;
    }
    it.heal_hp(amount);
    SetOverHealDamUpValue(it.app, it.target, amount);
    it.wait += kIntervalFrames;
}

constexpr EffectHandler kHealingHandlers[] = {
    {SkillCode::revives_or_heals, heal_or_revive},
    {SkillCode::heals_share_besides,
     [](SkillEffect& it) {
         it.heal_hp(with_healing_bonus(it, BtlHpCalc(target_max_hp(it), heal_percent(it))));
         it.mark_as_hit();
         it.wait += 20;
     }},
    {SkillCode::gives_ep,
     [](SkillEffect& it) {
         const int more = it.skill.param3 == 100 ? random_up_to(it, it.skill.param2 - 1) : 0;
         it.heal_ep(with_healing_bonus(it, BtlHpCalc(target_max_ep(it), it.skill.power + more)));
         it.mark_as_hit();
         it.wait += 20;
     }},
    {SkillCode::heals_and_gives_ep,
     [](SkillEffect& it) {
         it.heal_hp(with_healing_bonus(it, BtlHpCalc(target_max_hp(it), it.skill.power)));
         it.heal_ep(with_healing_bonus(it, BtlHpCalc(target_max_ep(it), it.skill.param1)), 20);
         it.mark_as_hit();
         it.wait += 40;
     }},
    {SkillCode::gives_members_ep,
     [](SkillEffect& it) {
         if (is_summoned(it.app, it.target)) return;
         it.heal_ep(BtlHpCalc(target_max_ep(it), it.skill.param1));
         it.mark_as_hit();
         it.wait += 20;
     }},
    {SkillCode::heals_by_own_hp,
     [](SkillEffect& it) {
         it.heal_hp(BtlHpCalc(target_max_hp(it), it.skill.param1));
         it.mark_as_hit();
     }},
    {SkillCode::cures_then_heals,
     [](SkillEffect& it) {
         cure_all_ailments(it);
         const int uses =
             SkillUseCountGetChr(it.app, GetCharaID(it.app, it.actor), it.app.selectSkillIdx);
         if (uses >= it.skill.param3) reset_lowered_stats(it);
         it.heal_hp(BtlHpCalc(target_max_hp(it), it.skill.power));
         it.mark_as_hit();
         it.wait += 28;
     }},
    {SkillCode::cures_and_restores,
     [](SkillEffect& it) {
         reset_lowered_stats(it);
         cure_all_ailments(it);
         if (it.skill.power == 1) it.heal_hp(target_max_hp(it));
         it.mark_as_hit();
         it.show_message(message::ailments_and_weakness_healed);
         it.wait = 16;
     }},
    {SkillCode::revives, apply_revival},
    {SkillCode::revives_or_cures,
     [](SkillEffect& it) {
         it.mark_as_hit();
         if (is_target_defeated(it)) return revive_target(it);
         BtlIjouRandamReset(it.app, it.target, true);
     }},
    {SkillCode::cures_worst_ailments,
     [](SkillEffect& it) {
         cure_status(
             it, ailment::severe_poison | ailment::poison | ailment::paralysis | ailment::sleep);
         it.mark_as_hit();
         it.show_message(message::poison_paralysis_sleep_healed);
     }},
    {SkillCode::restores_and_may_cure,
     [](SkillEffect& it) {
         reset_lowered_stats(it);
         if (it.skill.power) cure_all_ailments(it);
         it.mark_as_hit();
         it.show_message(it.skill.power ? message::ailments_and_lowerings_healed
                                        : message::lowerings_healed);
     }},
    {SkillCode::cures_ailments,
     [](SkillEffect& it) {
         cure_all_ailments(it);
         it.mark_as_hit();
         it.show_message(message::ailments_healed);
     }},
    {SkillCode::restores_and_cures,
     [](SkillEffect& it) {
         reset_lowered_stats(it);
         cure_all_ailments(it);
         it.mark_as_hit();
         it.show_message(message::ailments_and_lowerings_healed);
     }},
    {SkillCode::cures_for_good, cure_and_resist},
    {SkillCode::cures_one_ailment,
     [](SkillEffect& it) {
         it.mark_as_hit();
         BtlIjouRandamReset(it.app, it.target, true);
     }},
    {SkillCode::restores_one_value, reset_random_lowered_stat},
    {SkillCode::restores_values,
     [](SkillEffect& it) {
         it.mark_as_hit();
         if (!target_has_status(it, ailment::lowered_stats)) return;
         reset_lowered_stats(it);
         it.show_message(message::lowerings_healed);
     }},
    {SkillCode::cures_poison_or_paralysis, cure_poison_or_paralysis},
    {SkillCode::restores_at_last_hp,
     [](SkillEffect& it) {
         cure_all_ailments(it);
         reset_lowered_stats(it);
         it.heal_hp(target_max_hp(it));
         it.heal_ep(target_max_ep(it), 16);
         it.wait += 32;
     }},
};

}  // namespace

const std::span<const EffectHandler> kHealingEffects{kHealingHandlers};

void apply_skill_healing(SkillEffect& it) {
    constexpr int kIntervalFrames = 16;
    GameLib& app = it.app;
    const std::int64_t amount = with_healing_bonus(it, heal_amount(it));
    const std::int64_t healed =
        BtlDamageReqCtrl_O(app, it.target, {.amount = amount, .wait = it.base_wait});
    app.isBtlDamageReq = true;
    app.btl_damage_point = 0;
    it.mark_as_hit();
    it.wait = kIntervalFrames;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::heals_then_gives_ep)) {
        BtlDamageReqCtrl(app, it.target,
                         {.amount = BtlHpCalc(target_max_ep(it), it.skill.param2),
                          .kind = damage_kind::ep,
                          .frames = 40,
                          .wait = it.base_wait + kIntervalFrames});
        it.wait += kIntervalFrames;
    }
    SetOverHealDamUpValue(app, it.target, healed);
    const int more = it.gear_bonus(GearEffect::healing_raises);
    if (!more) return;
    const int stat = BtlRandomChgStatsGet(app, it.target, StatDirection::up);
    if (stat != -1) it.change_stat(stat, more);
}

}  // namespace seirinki
