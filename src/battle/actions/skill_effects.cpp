#include "battle/actions/skill_effects.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/drain.h"
#include "battle/actions/evasion.h"
#include "battle/actions/isolation.h"
#include "battle/actions/overkill.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// A skill that is being applied to one target. `base_wait` is the delay in frames until its
/// effects are shown.
struct SkillUse {
    GameLib& app;
    int actor, target, skill;
    SkillRow row;
    int base_wait = 0;

    bool has_effect(SkillCode code) const { return row.effect1 == code || row.effect2 == code; }
    bool roll_chance(int chance) const { return srnd(app) % 100 < chance; }
    bool is_support() const { return IsSupportTypeSkill(skill); }
    bool is_energy() const { return app.btl_com_dat == command::energy_skill; }
    void show_miss() const { MissDrawRequest(app, target, base_wait); }
};

/// Whether a skill misses because its user suffers from darkness. A skill with several hits only
/// misses if all of its hits have missed.
bool misses_in_darkness(const SkillUse& use) {
    constexpr int kDarkness = ailment::darkness | ailment::severe_darkness;
    const bool is_in_darkness = use.app.btl_chr_stat[use.actor] & kDarkness;
    if (!is_in_darkness || use.is_support()) return false;
    if (!IsBtlSkillMultiAttackType(use.skill)) return roll_miss_in_darkness(use.app);
    const int hit_count = use.app.BtlMultiAttackTargetCnt[use.target];
    return hit_count > 0 && hit_count == use.app.BtlKurayamiMissCnt[use.target];
}

/// Rolls whether a skill hits its target. Makes all rolls, even if an earlier one has failed.
bool roll_skill_hit(const SkillUse& use) {
    GameLib& app = use.app;
    bool fails = use.has_effect(SkillCode::hit_chance) && !use.roll_chance(use.row.param2);
    if (!fails && !use.has_effect(SkillCode::buff_and_guard_removal))
        fails = IsBtlKoukaMukou(app, use.target);
    if (misses_in_darkness(use)) fails = true;
    // Battlers never dodge skills of their own side.
    const bool same_side = IsBtlChr(app, use.actor) == IsBtlChr(app, use.target);
    const int evasion_chance =
        same_side ? 0 : soubi_kouka_chk(app, use.target, GearEffect::evasion);
    if (use.roll_chance(evasion_chance)) fails = true;
    // In these formations, the party can't dodge.
    const bool cannot_miss = JinkeiKoukaChk(app, use.target, Formation::normal_attack) ||
                             JinkeiKoukaChk(app, use.target, Formation::dog_nose);
    if (!fails || cannot_miss) return true;
    app.attack_hit_flg = false;
    if (!IsBtlSkillMultiAttackType(use.skill)) use.show_miss();
    return false;
}

/// Applies the target's guards against energy skills. Returns true if they block the skill. A
/// mirror makes the user the target of the skill instead. Skills that remove guards ignore all of
/// them.
bool block_or_reflect(SkillUse& use) {
    GameLib& app = use.app;
    if (!use.is_energy() || use.row.effect1 == SkillCode::guard_removal) return false;
    int& flags3 = app.btl_chr_flg3[use.target];
    if (flags3 & battler_flag3::skill_immune_once) {
        flags3 &= ~battler_flag3::skill_immune_once;
        use.show_miss();
        return true;
    }
    if (use.has_effect(SkillCode::escape)) return false;
    if (!repels_energy_skills(app, use.actor, use.target)) return false;
    const bool ignores_mirrors = !use.is_support() && use.has_effect(SkillCode::isolation);
    const bool fails_on_mirrors = !use.is_support() && use.has_effect(SkillCode::element_change);
    const bool is_blocked = app.btl_chr_flg[use.target] & battler_flag::blocks_energy;
    if (!is_blocked && ignores_mirrors) return false;
    if (is_blocked || fails_on_mirrors) {
        use.show_miss();
        return true;
    }
    if (use.is_support()) BtlReflectEffect(app, use.target, use.base_wait);
    use.target = use.actor;
    use.base_wait += kReflectionFrames;
    return false;
}

/// Calls `apply` for each of the skill's two effects in order, until it returns false.
template <class Apply>
void for_each_effect(const SkillUse& use, int wait, Apply apply) {
    const std::array<std::pair<SkillCode, int>, 2> codes{
        {{use.row.effect1, use.row.param1}, {use.row.effect2, use.row.param2}}};
    SkillEffect effect{use.app, use.actor, use.target, use.row};
    effect.base_wait = use.base_wait;
    effect.wait = wait;
    for (const auto& [code, value] : codes) {
        effect.code = code;
        effect.value = value;
        effect.shows_miss = false;
        use.app.attack_hit_flg = false;
        if (!apply(effect)) return;
    }
}

/// Applies an effect if one of the tables contains its code. Returns whether the code was found.
bool apply_effect_from(std::initializer_list<std::span<const EffectHandler>> tables,
                       SkillEffect& effect) {
    for (const auto table : tables) {
        const auto row = std::ranges::find(table, effect.code, &EffectHandler::code);
        if (row == table.end()) continue;
        row->apply(effect);
        return true;
    }
    return false;
}

void apply_support_skill(SkillUse& use) {
    GameLib& app = use.app;
    const bool affects_metal = use.has_effect(SkillCode::split) ||
                               use.has_effect(SkillCode::merge) ||
                               use.has_effect(SkillCode::reinforcements);
    if (is_metal(app, use.target) && !affects_metal) {
        app.attack_hit_flg = false;
        return;
    }
    if (block_or_reflect(use)) return;
    int wait = 0;
    if (use.row.type == skill_type::heal || use.row.type == skill_type::heal_strike) {
        SkillEffect heal{app, use.actor, use.target, use.row};
        heal.base_wait = use.base_wait;
        apply_skill_healing(heal);
        wait = heal.wait;
    }
    for_each_effect(use, wait, [&](SkillEffect& effect) {
        if (!apply_effect_from({kHealingEffects, kStatRaisingEffects, kSpecialSupportEffects},
                               effect)) {
            give_support_state(effect);
        }
        const int percent = effect.gear_bonus(GearEffect::haste_for_supported_ally);
        if (percent && IsBtlChr(app, use.target) && use.target != use.actor) {
            BtlKasokuSet(app, use.target, percent);
        }
        return true;
    });
}

/// Opens the target if the skill opens chests or breaks rocks. Returns whether it is such a skill,
/// because these skills deal no damage.
bool open_chest_or_rock(const SkillUse& use) {
    GameLib& app = use.app;
    if (use.row.effect2 != SkillCode::chest_opening && use.row.effect2 != SkillCode::rock_breaking)
        return false;
    const int kind = IsBtlEnemy(app, use.target) ? enemy_kind(app, use.target) : 0;
    const bool can_be_opened = kind >= kFirstSpecialEnemy && kind <= kLastMimic;
    if (!can_be_opened) return true;
    app.attack_hit_flg = app.turuhasi_flg = true;
    BtlDeathSet(app, use.target, DefeatReason::defeated);
    BtlMessageClear(app);
    const bool chest = use.row.effect2 == SkillCode::chest_opening;
    BtlMessageReq2(app, chest ? message::chest_forced_open : message::rock_broken, 120);
    return true;
}

/// Returns the additional damage from the HP that the user has lost or the healing that it has
/// received. Some skills and equipment turn these into damage. A skill that does so with healing
/// uses up the stored healing.
std::int64_t consume_bonus_damage(const SkillUse& use) {
    GameLib& app = use.app;
    std::int64_t bonus = 0;
    if (use.row.effect2 == SkillCode::lost_hp_as_damage) {
        const int lost_hp = app.btl_chr_hp_max[use.actor] - app.btl_chr_hp_write[use.actor];
        bonus += std::int64_t{use.row.param2} * lost_hp;
    } else if (use.row.effect1 == SkillCode::received_healing_as_damage) {
        bonus +=
            std::int64_t{std::exchange(app.BtlOverHealDamUpValue[use.actor], 0)} * use.row.param1;
    }
    return bonus + use_received_healing(app, use.actor);
}

/// A hit of a skill before it is queued.
struct SkillHit {
    std::int64_t damage;
    int kind = damage_kind::hp;
    int extra_wait = 0;
};

/// Adjusts the hit of a skill that drains EP or the break gauge instead of HP. Some skills that
/// drain EP take HP first, and then a percentage of the same amount from the EP.
void convert_to_drain(const SkillUse& use, SkillHit& hit) {
    constexpr int kPercentOfMaxEp = 99, kTakesHpFirst = 100;
    GameLib& app = use.app;
    const int gain = use.row.param1, drained_amount = use.row.param2, variant = use.row.param3;
    const bool immune = IsMagicReflectAndMukouFlg(app, use.target);
    const auto drained_percentage = [&](std::int64_t value) {
        return std::max<std::int64_t>(1, value * drained_amount / 100);
    };
    if (gain == drain_gain::own_ep && variant == kTakesHpFirst) {
        if (!immune) {
            BtlDamageReqCtrl_O(app, use.target, {.amount = -hit.damage});
            hit.damage = drained_percentage(hit.damage);
        }
        hit.kind = damage_kind::ep_loss;
        hit.extra_wait = kDamageFrames;
    } else if (gain == drain_gain::own_ep && variant == kPercentOfMaxEp) {
        hit.damage = immune ? 0 : drained_percentage(app.btl_chr_sp_max[use.target]);
        hit.kind = damage_kind::ep_loss;
    } else if (gain == drain_gain::own_gauge) {
        hit.damage = immune ? 0 : std::max(1, drained_amount * kBreakBarValue);
        hit.kind = damage_kind::gauge;
    }
}

void apply_critical(const SkillUse& use, SkillHit& hit) {
    using namespace damage_kind;
    const bool critical = use.app.atk_critical_flg;
    if (critical) {
        const int marker = use.app.isJakutenTuigeki ? follow_up_critical_marker : critical_marker;
        BtlDamageReqCtrl(use.app, use.target, {.kind = marker, .frames = kMarkerFrames});
        hit.kind = damage_kind::critical;
        hit.extra_wait = kFramesAfterMarker;
    }
    if (use.has_effect(SkillCode::non_lethal_damage))
        hit.kind = critical ? non_lethal_critical : non_lethal_hit;
}

/// Deals the damage of a skill that has a single hit.
void deal_single_hit(const SkillUse& use) {
    constexpr int kVibrationFrames = 6;
    GameLib& app = use.app;
    app.atk_critical_flg = false;
    const bool can_be_critical = use.row.effect1 != SkillCode::hp_reduction_to_1_chance;
    if (can_be_critical) BtlSkillCriticalChk(app, use.actor, use.target);
    if (app.atk_critical_flg) vib_time_set(app, kVibrationFrames);
    SkillHit hit{BtlSkillDamageGet(app, use.target) + consume_bonus_damage(use)};
    if (can_be_critical) apply_critical(use, hit);
    if (use.has_effect(SkillCode::drain)) convert_to_drain(use, hit);
    const std::int64_t queued_damage = BtlDamageReqCtrl_O(
        app, use.target,
        {.amount = -hit.damage, .kind = hit.kind, .wait = use.base_wait + hit.extra_wait});
    if (queued_damage) BtlComboNumAdd(app, use.actor);
    app.isBtlDamageReq = true;
    if (app.atk_kaihi_cnt > 0) app.atk_kaihi_flg = true;
    if (use.has_effect(SkillCode::drain)) app.btl_chr_drain_damage[use.target] = queued_damage;
    app.btl_damage_point = 0;
}

/// Gives the user the benefits of an attack skill: states, additional hits in the hit chain, or
/// another action.
void give_actor_bonuses(const SkillUse& use) {
    GameLib& app = use.app;
    const auto give = [&](const TimedState& state, int turns) {
        flag_word(app, use.actor, state.word) |= state.bits;
        BtlStatusCounterSet(app, use.actor, state.counter, turns, turns);
    };
    if (use.has_effect(SkillCode::chain_extension) && claim_once_per_action(app))
        extend_combo(app, use.row.param1);
    if (use.has_effect(SkillCode::guaranteed_critical_next_turn))
        give({counter::critical, FlagWord::flags2, battler_flag2::critical}, kThroughNextTurn);
    if (use.has_effect(SkillCode::critical_chance_next_turn))
        give({counter::critical_chance, FlagWord::flags2, battler_flag2::next_critical_likely},
             kThroughNextTurn);
    if (use.has_effect(SkillCode::one_time_self_guard)) {
        BtlReflectAndMukouFlgReset(app, use.actor);
        constexpr int kGuards =
            battler_flag3::energy_immune_once | battler_flag3::physical_guard_once;
        give({counter::guard, FlagWord::flags3, kGuards}, kPermanent);
    }
    if (use.has_effect(SkillCode::extra_action_on_first_turn) && app.btl_chr_turn[use.actor] == 1)
        app.two_active_flg = true;
}

void kill_target(const SkillUse& use) {
    GameLib& app = use.app;
    app.attack_hit_flg = true;
    if (app.isActOver) {  // the target only dies when the action ends
        app.btl_chr_flg2[use.target] |= battler_flag2::doomed;
    } else {
        BtlDeathSet(app, use.target, DefeatReason::defeated);
    }
    BtlMessageClear(app);
    BtlMessageReq(app, message::instant_defeat, {}, 90);
}

/// Applies one effect of an attack skill. Returns false if the effect has killed the target.
bool apply_attack_effect(const SkillUse& use, SkillEffect& effect) {
    GameLib& app = use.app;
    apply_effect_from({kAilmentEffects, kEarlySpecialEffects}, effect);
    // If equipment delays the target after a critical hit, the effects below don't apply.
    const int delay = app.atk_critical_flg ? effect.gear_bonus(GearEffect::delay_on_critical) : 0;
    if (delay) {
        BtlSoubiKouchokuSet(app, use.target, delay);
    } else if (is_instant_death(effect)) {
        if (effect.roll_chance(instant_death_chance(effect))) {
            kill_target(use);
            return false;
        }
        effect.shows_miss = true;
    } else {
        apply_effect_from({kWeakeningEffects, kStateTransferEffects, kLateSpecialEffects}, effect);
    }
    finish_attack_effect(effect);
    return true;
}

/// Delays the target's turn for each ailment that has become severe if the party's equipment has
/// this effect.
void delay_by_severe_ailments(const SkillUse& use) {
    const int worsened_count = std::exchange(use.app.BtlTurnIjouRankUpCount, 0);
    const int delay_percent =
        worsened_count * soubi_kouka_chk(use.app, kAllMembers, GearEffect::delay_on_severe_ailment);
    if (delay_percent) BtlSoubiKouchokuSet(use.app, use.target, delay_percent);
}

/// Deals the damage of an attack skill. That of skills with several hits has already been dealt by
/// `BtlMultiAttackSkillCtrl`.
void deal_skill_damage(const SkillUse& use) {
    GameLib& app = use.app;
    if (!IsDamageTypeSkill(use.skill) || open_chest_or_rock(use)) return;
    app.attack_hit_flg = true;
    if (!IsBtlSkillMultiAttackType(use.skill)) deal_single_hit(use);
    if (!use.has_effect(SkillCode::drain)) return;
    app.btl_pha = battle_phase::action;
    app.btlAction = action::drain;
}

/// Applies an attack skill to the target. Returns true if one of its effects has killed the target,
/// so that no further effects apply.
bool apply_attack_skill(SkillUse& use) {
    GameLib& app = use.app;
    deal_skill_damage(use);
    give_actor_bonuses(use);
    if (use.has_effect(SkillCode::steal)) BtlSkillStealSet(app, use.target, use.row.param1);
    if (is_metal(app, use.target)) {
        const bool affects_target =
            use.has_effect(SkillCode::steal) || use.has_effect(SkillCode::fixed_metal_damage);
        if (!IsDamageTypeSkill(use.skill) && !affects_target) use.show_miss();
        return false;
    }
    if (block_or_reflect(use)) return false;
    bool killed = false;
    for_each_effect(use, 0, [&](SkillEffect& effect) {
        killed = !apply_attack_effect(use, effect);
        return !killed;
    });
    if (!killed && IsBtlChr(app, use.actor)) delay_by_severe_ailments(use);
    return killed;
}

/// Delays a skill that was reflected to its user if others were reflected before it, so that they
/// are shown one after another. Has no effect yet, because nothing increases `reflect_cnt`.
void delay_reflected_skill(SkillUse& use) {
    constexpr int kIntervalFrames = 10;
    GameLib& app = use.app;
    if (use.target != use.actor || app.reflect_cnt == 0 || app.reflect_cnt < app.reflect_cnt_keep)
        return;
    use.base_wait = kIntervalFrames * app.reflect_cnt_keep;
    ++app.reflect_cnt_keep;
}

}  // namespace

bool repels_energy_skills(const GameLib& app, int actor, int idx) {
    const bool mirror = (app.btl_chr_flg2[idx] & battler_flag2::energy_mirror) && idx != actor;
    return mirror || (app.btl_chr_flg[idx] & battler_flag::blocks_energy);
}

bool can_target_defeated(int skill) {
    return IsSkillFlgSame(skill, SkillCode::revival) ||
           IsSkillFlgSame(skill, SkillCode::full_restoration) ||
           IsSkillFlgSame(skill, SkillCode::revival_or_cure) ||
           IsSkillFlgSame(skill, SkillCode::revival_or_heal);
}

void BtlSkillKoukaSet(GameLib& app, int idx) {
    SkillUse use{app, acting_battler(app), idx, app.selectSkillIdx, skill_row(app.selectSkillIdx)};
    if (app.btl_chr_hp[idx] < 1 && !can_target_defeated(use.skill)) return;
    app.Attack_Target = idx;
    app.btl_chr_flg[use.actor] &= ~battler_flag::skill_prepared;
    if (app.btlAction != action::drain) app.btl_pha = battle_phase::after_effects;
    delay_reflected_skill(use);
    if (!roll_skill_hit(use)) return;
    bool killed = false;
    if (use.is_support()) {
        apply_support_skill(use);
    } else {
        killed = apply_attack_skill(use);
    }
    if (killed) return;
    const bool acts_again = app.doubleMagicFlg || app.two_active_flg;
    if (!acts_again) BtlActOrderTblSet(app);
}

}  // namespace seirinki
