#include "battle/actions/guards.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "battle/actions/attack_elements.h"
#include "battle/actions/damage.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/status_counters.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using damage_kind::redirected;

constexpr std::int64_t kOneDamage = -1;  ///< the amount of a loss that a guard has reduced to 1

/// How much of the loss the guards have blocked so far.
enum class GuardResult { none, partial, full };

std::int64_t percent_of(std::int64_t amount, int percent) { return amount * percent / 100; }

/// Whether a hit can be reflected. Hits that were already reflected can't, and neither can some
/// other kinds.
bool can_be_reflected(int kind) {
    return kind != damage_kind::unflinching && kind != redirected &&
           kind != damage_kind::never_reflected;
}

void queue_reflected_damage(GameLib& app, const IncomingDamage& damage, std::int64_t amount) {
    if (amount >= 0) return;
    BtlDamageReqCtrl_O(app, damage.source,
                       {.amount = amount, .kind = redirected, .wait = damage.request.wait});
}

/// Reflects the whole loss to its source. The mirror effect is shown on the target, and the source
/// loses HP some frames later.
void reflect_all(GameLib& app, IncomingDamage& damage) {
    BtlReflectEffect(app, damage.target, damage.request.wait);
    const std::int64_t amount = std::exchange(damage.request.amount, 0);
    damage.request.wait += IsBtlEffectDrawOk(app) ? kReflectionFrames : 0;
    queue_reflected_damage(app, damage, amount);
}

/// Reflects a part of the loss, as thorns do. If the source has a metal body, it only loses 1 HP.
void reflect_part(GameLib& app, const IncomingDamage& damage, int percent) {
    if (!percent || !can_be_reflected(damage.request.kind)) return;
    queue_reflected_damage(
        app, damage,
        is_metal(app, damage.source) ? kOneDamage : percent_of(damage.request.amount, percent));
}

bool roll_chance(GameLib& app, int chance) { return srnd(app) % 100 < chance; }

/// Applies the guards that work against any kind of hit.
void apply_general_guards(GameLib& app, IncomingDamage& damage) {
    const int idx = damage.target;
    auto& amount = damage.request.amount;
    if (IsBtlSkillUse(app) && skill_row(app.selectSkillIdx).effect1 == SkillCode::guard_removal)
        return;
    const bool is_guarding_enemy =
        IsBtlEnemy(app, idx) && (app.btl_chr_flg[idx] & battler_flag::guarding);
    const bool has_single_target = app.tag_set_idx_max == 1;
    const bool is_limited_by_gear =
        has_single_target && soubi_kouka_chk(app, idx, GearEffect::single_target_damage_limit);
    if (app.btl_chr_flg[idx] & battler_flag::blocks_damage) {
        amount = 0;
    } else if (is_guarding_enemy || is_limited_by_gear) {
        amount = kOneDamage;
    } else if (const int evasion_chance = soubi_kouka_chk(app, idx, GearEffect::evasion)) {
        if (roll_chance(app, evasion_chance)) {
            amount = 0;
            ++app.atk_kaihi_cnt;
        }
    } else if (IsBtlEnemy(app, idx) && IsBtlEmyAreaFront(app, idx, app.btl_chr_area[idx])) {
        amount = kOneDamage;  // another enemy in front of the target protects it
    }
}

/// Whether the hit is blocked by a guard that only lasts for a limited number of hits. If so, uses
/// up one of these hits.
bool try_counted_guard(GameLib& app, int idx) {
    if (!(app.btl_chr_flg3[idx] & battler_flag3::hit_immune)) return false;
    BtlStatusCounterCtrl(app, idx, {counter::guard, FlagWord::flags3, battler_flag3::hit_immune});
    return true;
}

/// Removes both one-time mirrors if the battler has the one given by `flag`.
void remove_one_time_mirror(GameLib& app, int idx, int flag) {
    if (app.btl_chr_flg[idx] & flag) {
        app.btl_chr_flg[idx] &=
            ~(battler_flag::reflects_energy | battler_flag::reflects_physical_hit);
    }
}

/// Removes the one-time guards against energy skills and physical attacks. Both are used up
/// together.
void remove_one_time_guards(GameLib& app, int idx) {
    app.btl_chr_flg3[idx] &=
        ~(battler_flag3::energy_immune_once | battler_flag3::physical_guard_once);
}

GuardResult guard_physical_hit(GameLib& app, IncomingDamage& damage) {
    const int idx = damage.target, flags3 = app.btl_chr_flg3[idx];
    if (flags3 & battler_flag3::physical_guard_once) {
        remove_one_time_guards(app, idx);
        if (roll_chance(app, 50)) return GuardResult::full;
        damage.request.amount = kOneDamage;
        return GuardResult::partial;
    }
    if (enemy_traits(app, idx) & enemy_trait::physical_immunity) return GuardResult::full;
    if (roll_chance(app, soubi_kouka_chk(app, idx, GearEffect::physical_block_chance))) {
        damage.request.kind = damage_kind::guarded;
        return GuardResult::full;
    }
    if ((flags3 & battler_flag3::physical_immune) || try_counted_guard(app, idx))
        return GuardResult::full;
    if ((app.btl_chr_flg2[idx] & battler_flag2::takes_1_physical_damage) &&
        skill_row(app.selectSkillIdx).effect2 != SkillCode::physical_damage_limit_bypass) {
        damage.request.amount = kOneDamage;
        return GuardResult::partial;
    }
    return GuardResult::none;
}

/// Reflects a physical attack if the target has a state or equipment with this effect. Otherwise,
/// thorns may hurt the attacker, and the attacker's equipment may weaken the target.
void reflect_physical_hit(GameLib& app, IncomingDamage& damage) {
    constexpr int kMaxWeakening = 9;
    const int idx = damage.target;
    const bool is_reflected =
        roll_chance(app, soubi_kouka_chk(app, idx, GearEffect::physical_reflection_chance)) ||
        (app.btl_chr_flg2[idx] & battler_flag2::physical_mirror) ||
        (app.btl_chr_flg[idx] & battler_flag::reflects_physical_hit);
    if (is_reflected && can_be_reflected(damage.request.kind)) {
        remove_one_time_mirror(app, idx, battler_flag::reflects_physical_hit);
        return reflect_all(app, damage);
    }
    if (app.btl_chr_flg[idx] & battler_flag::thorns) {
        BtlStatusCounterCtrl(app, idx, {counter::thorns, FlagWord::flags, battler_flag::thorns});
        reflect_part(app, damage, 50);
    }
    const int weakening_amount =
        soubi_kouka_chk(app, damage.source, GearEffect::stat_drop_on_physical_hit);
    if (IsBtlEnemy(app, idx) && app.paraDownSum[idx] <= kMaxWeakening && weakening_amount > 0) {
        app.paraDownVaule = static_cast<std::int16_t>(weakening_amount);
        app.btl_chr_flg3[idx] |= battler_flag3::stat_drop_pending;
    }
}

GuardResult guard_energy(GameLib& app, IncomingDamage& damage) {
    const int idx = damage.target, flags3 = app.btl_chr_flg3[idx];
    if (flags3 & battler_flag3::energy_immune_once) {
        remove_one_time_guards(app, idx);
        return GuardResult::full;
    }
    if (try_counted_guard(app, idx) || (flags3 & battler_flag3::energy_immune))
        return GuardResult::full;
    if (roll_chance(app, soubi_kouka_chk(app, idx, GearEffect::energy_block_chance))) {
        damage.request.kind = damage_kind::guarded;
        return GuardResult::full;
    }
    if (app.btl_chr_flg[idx] & battler_flag::blocks_energy) {
        app.btl_kouka_mukou[idx] = true;
        return GuardResult::full;
    }
    if (app.btl_chr_flg2[idx] & battler_flag2::takes_1_energy_damage) {
        damage.request.amount = kOneDamage;
        return GuardResult::partial;
    }
    const int elements = skill_row(app.selectSkillIdx).elements;
    const bool has_natural_element =
        elements & (elements::fire | elements::water | elements::earth | elements::wind);
    return has_natural_element && soubi_kouka_chk(app, idx, GearEffect::natural_element_immunity)
               ? GuardResult::full
               : GuardResult::none;
}

void reflect_energy(GameLib& app, IncomingDamage& damage) {
    const int idx = damage.target;
    const bool is_reflected =
        roll_chance(app, soubi_kouka_chk(app, idx, GearEffect::energy_reflection_chance)) ||
        (app.btl_chr_flg2[idx] & battler_flag2::energy_mirror) ||
        (app.btl_chr_flg[idx] & battler_flag::reflects_energy);
    if (is_reflected && can_be_reflected(damage.request.kind)) {
        remove_one_time_mirror(app, idx, battler_flag::reflects_energy);
        return reflect_all(app, damage);
    }
    reflect_part(app, damage, soubi_kouka_chk(app, idx, GearEffect::energy_thorns));
}

/// Applies the guards against the kind of the current command (physical or energy). Damage that
/// gets through may be reflected.
void apply_command_guards(GameLib& app, IncomingDamage& damage) {
    const bool is_physical =
        app.btl_com_dat == command::attack || app.btl_com_dat == command::physical_skill;
    const bool is_energy = (app.btl_com_dat == command::energy_skill || uses_attack_item(app)) &&
                           damage.request.kind != redirected;
    if (!is_physical && !is_energy) return;
    const GuardResult result =
        is_physical ? guard_physical_hit(app, damage) : guard_energy(app, damage);
    if (result == GuardResult::full) {
        damage.request.amount = 0;
    } else if (is_physical) {
        reflect_physical_hit(app, damage);
    } else {
        reflect_energy(app, damage);
    }
    if (result != GuardResult::none &&
        soubi_kouka_chk(app, damage.target, GearEffect::counter_on_block)) {
        app.soubi_mcounter_flg = true;
    }
}

/// A state that turns attacks of one element into healing: its bit, the element of skills that it
/// absorbs, and the element of enemies whose attacks it absorbs.
struct Absorption {
    int flag, skill_element, enemy_element;
};
constexpr Absorption kAbsorptions[] = {
    {battler_flag3::absorbs_fire, elements::fire, element::fire},
    {battler_flag3::absorbs_water, elements::water, element::water},
    // This state absorbs wind skills of the party. Of the enemies' attacks, it absorbs those of
    // earth enemies.
    {battler_flag3::absorbs_wind, elements::wind, element::earth}};

/// Whether the target absorbs the hit. Enemies keep absorbing the party's skills. If the attacker
/// is an enemy, the target loses all such states after the first hit that it absorbs.
bool try_absorb(GameLib& app, const IncomingDamage& damage) {
    int& flags3 = app.btl_chr_flg3[damage.target];
    if (IsBtlChr(app, damage.source)) {
        const bool is_energy = app.btl_com_dat == command::energy_skill || uses_attack_item(app);
        const int elements = is_energy ? skill_row(app.selectSkillIdx).elements : 0;
        return IsBtlEnemy(app, damage.target) &&
               std::ranges::any_of(kAbsorptions, [&](const Absorption& absorption) {
                   return (flags3 & absorption.flag) && (elements & absorption.skill_element);
               });
    }
    const int element = BtlChrZokuGet(app, damage.source);
    const bool is_absorbed = std::ranges::any_of(kAbsorptions, [&](const Absorption& absorption) {
        return (flags3 & absorption.flag) && element == absorption.enemy_element;
    });
    if (is_absorbed) {
        for (const Absorption& absorption : kAbsorptions) flags3 &= ~absorption.flag;
    }
    return is_absorbed;
}

/// Returns what the target gains instead of losing HP, if one of its states has this effect:
/// `damage_kind::hp` or `damage_kind::ep`. States that only work once are used up.
std::optional<int> gain_instead_of_loss(GameLib& app, const IncomingDamage& damage) {
    int& flags2 = app.btl_chr_flg2[damage.target];
    const bool heals_once = flags2 & battler_flag2::damage_heals;
    flags2 &= ~battler_flag2::damage_heals;
    const bool is_absorbed = try_absorb(app, damage);
    if (is_absorbed || heals_once) return damage_kind::hp;
    const bool is_attacked_by_enemy = !IsBtlChr(app, damage.source);
    if (!is_attacked_by_enemy || !(flags2 & battler_flag2::damage_gives_ep)) return {};
    flags2 &= ~battler_flag2::damage_gives_ep;
    return damage_kind::ep;
}

/// Turns the loss into a gain of HP or EP if a state of the target has this effect. Otherwise, the
/// target's equipment may heal a part of the damage from an enemy.
void convert_to_gain(GameLib& app, IncomingDamage& damage) {
    constexpr int kDelayFrames = 12;
    DamageRequest& request = damage.request;
    if (const auto gain_kind = gain_instead_of_loss(app, damage)) {
        if (request.kind == damage_kind::hit && *gain_kind == damage_kind::hp)
            app.nor_atk_heel_flg = true;
        request.kind = *gain_kind;
        request.amount = -request.amount;
        return;
    }
    if (IsBtlChr(app, damage.source)) return;
    const std::int64_t healing = percent_of(
        -request.amount, soubi_kouka_chk(app, damage.target, GearEffect::heal_from_damage_taken));
    if (healing > 0) {
        BtlDamageReqCtrl(
            app, damage.target,
            {.amount = healing, .frames = request.frames, .wait = request.wait + kDelayFrames});
    }
}

/// Makes a rampaging attacker lose HP in proportion to the damage of its own attack.
void hurt_rampaging_attacker(GameLib& app, const IncomingDamage& damage, std::int64_t amount) {
    const int status = app.btl_chr_stat[damage.source];
    if (!(status & (ailment::rampage | ailment::severe_rampage))) return;
    if (app.btl_com_dat != command::attack || !can_be_reflected(damage.request.kind)) return;
    const bool has_full_recoil =
        (status & ailment::severe_rampage) &&
        !soubi_kouka_chk(app, damage.source, GearEffect::rampage_recoil_reduction);
    queue_reflected_damage(app, damage, percent_of(amount, has_full_recoil ? 30 : 15));
}

/// Applies the consequences of an actual HP loss: a petrified battler loses all HP, attacker and
/// target may gain something, and a rampaging attacker hurts itself.
void apply_loss_effects(GameLib& app, IncomingDamage& damage) {
    constexpr int kDelayFrames = 12;
    const int idx = damage.target;
    if (app.btl_chr_stat[idx] & ailment::petrified)
        damage.request.amount = -app.btl_chr_hp_max[idx];
    if (const int percent = soubi_kouka_chk(app, damage.source, GearEffect::ep_from_damage_dealt)) {
        BtlDamageReqCtrl(
            app, damage.source,
            {.amount = std::max<std::int64_t>(1, percent_of(-damage.request.amount, percent)),
             .kind = damage_kind::ep,
             .wait = damage.request.wait + kDelayFrames});
    }
    const std::int64_t original_amount = damage.request.amount;
    convert_to_gain(app, damage);
    hurt_rampaging_attacker(app, damage, original_amount);
}

}  // namespace

void apply_guards(GameLib& app, IncomingDamage& damage) {
    auto& amount = damage.request.amount;  // the functions below change it, too
    if (const int protector = GetChangeKabauidx(app, damage.target); protector != -1)
        damage.target = protector;
    apply_general_guards(app, damage);
    if (amount && damage.request.kind != damage_kind::ep_loss &&
        soubi_kouka_chk(app, damage.target, GearEffect::frailty)) {
        amount = kOneDamage;
    }
    if (amount && is_practice_battle(app) && IsBtlEnemy(app, damage.target)) {
        amount = std::min(amount / 100, kOneDamage);  // a hundredth of the loss, but at least 1 HP
    }
    if (amount) apply_command_guards(app, damage);
    if (amount) reflect_part(app, damage, soubi_kouka_chk(app, damage.target, GearEffect::thorns));
    if (amount && IsHpDamageType(damage.request.kind) &&
        damage.request.kind != damage_kind::hidden_hp) {
        apply_loss_effects(app, damage);
    }
}

}  // namespace seirinki
