/*
 * Sums the percentage points that raise or lower the damage of one hit. `total_damage_bonus` wraps
 * the hit in a `HitContext` and passes it to a helper for each group of bonuses. The first choice
 * is between energy and physical hits, then come groups that depend on which side the target and
 * the attacker belong to, and finally groups for every hit. Penalties are negative or subtracted,
 * so the groups simply add up and the total can be below 0. The summing helpers read the battle
 * through a const reference and change nothing but the random seed. `mark_used_bonuses` is the one
 * function here that writes to the battle, and it has to run after the sum, because it resets a
 * counter that the sum compares.
 */
#include "battle/actions/damage_modifiers.h"

#include <algorithm>
#include <bit>
#include <cstdint>

#include "battle/action.h"
#include "battle/actions/ailments.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "data/tables/battle_effects.h"
#include "data/tables/elements.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/skills.h"
#include "party/boosts.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear_lookups.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// `ailment_bonus` uses this mask in two ways: it tests whether the target has any of these bits,
// and it counts how many of them the attacker has. A bit added here changes both results.
constexpr int kLoweredStats = ailment::agl_down | ailment::atk_down | ailment::def_down |
                              ailment::mnd_down | ailment::mdef_down;

/// A hit, with helper functions for calculating its bonuses.
struct HitContext {
    // The context keeps references instead of copies, so it must not outlive the game state or the
    // action it was built from. Both functions that create one use it as a local variable.
    const GameLib& app;
    const Action& action;
    // `user` is not always interchangeable with `action.actor`. A few helpers, such as
    // `max_stats_bonus` and `ally_count`, deliberately read the actor, while the others read
    // `user`.
    int user, target;
    // The row is looked up from the action's skill number whether or not the action uses a skill.
    // Helpers that must ignore it for other actions check `action.uses_skill()` first.
    SkillRow skill;

    HitContext(const GameLib& game, const Hit& hit)
        : app(game),
          action(hit.action),
          user(hit.user),
          target(hit.target),
          skill(skill_row(hit.action.skill)) {}

    int gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, user, effect); }
    int target_gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, target, effect); }
    // Passes `kAllMembers` instead of a battler, so the result depends neither on who attacks nor
    // on who is hit. It serves for attack bonuses as well as for the protection of party members.
    int party_gear_bonus(GearEffect effect) const {
        return soubi_kouka_chk(app, kAllMembers, effect);
    }

    /// `has_effect` returns whether either of the skill's two effects has this code;
    /// `has_first_effect` only checks the first effect.
    bool has_effect(SkillCode code) const { return skill.effect1 == code || skill.effect2 == code; }
    bool has_first_effect(SkillCode code) const { return skill.effect1 == code; }

    // Returns 0 if the formation doesn't apply to the battler. Otherwise `jinkei_kouka_up_chk`
    // gets the rate and may adjust it, so the rates in this file are only starting values. The
    // rate is passed as a positive number even for penalties; the caller subtracts the result.
    int formation_effect(BattlerIndex battler, Formation formation, int rate) const {
        return JinkeiKoukaChk(app, battler, formation) ? jinkei_kouka_up_chk(app, battler, rate)
                                                       : 0;
    }
    bool is_first_turn() const { return app.btl_chr_turn[user] == 1; }
    bool is_long_chain() const { return app.skl_combo_draw_num >= 100; }
    // `btl_keep_sp` is a single value for the whole battle, not one per battler. Here it is
    // compared with the maximum of `user`.
    bool has_full_ep() const { return app.btl_keep_sp == app.btl_chr_sp_max[user]; }
    // Reads `btl_chr_hp_write`, not `btl_chr_hp`. The latter stands for the HP before the current
    // action, and the damage commit sets both to the same value, so the two can give different
    // answers in the middle of an action.
    bool has_full_hp(int idx) const { return app.btl_chr_hp_write[idx] == app.btl_chr_hp_max[idx]; }
};

/// Scales a bonus by how much is missing: 0 if `current` equals `max`, the full bonus if `current`
/// is 0.
int bonus_by_loss(std::int64_t bonus, int current, int max) {
    // With a bonus of 40, 250 HP left and a maximum of 1000, this gives 40 * 750 / 1000 = 30. The
    // bonus is a 64-bit number so that the product can't overflow before the division. A maximum
    // of 0 gives no bonus and avoids a division by zero.
    return max > 0 ? static_cast<int>(bonus * (max - current) / max) : 0;
}
int bonus_by_lost_hp(const GameLib& app, int bonus, int idx) {
    return bonus_by_loss(bonus, app.btl_chr_hp_write[idx], app.btl_chr_hp_max[idx]);
}
// `idx` only selects the maximum. The current EP come from the shared `btl_keep_sp`, so this is
// meant for the battler whose EP were kept there.
int bonus_by_lost_ep(const GameLib& app, int bonus, int idx) {
    return bonus_by_loss(bonus, app.btl_keep_sp, app.btl_chr_sp_max[idx]);
}

/// Returns the sum of an equipment effect over all living neighbours of `idx`.
int neighbour_gear_bonus(const GameLib& app, int idx, GearEffect effect) {
    int sum = 0;
    // Only the slots below `BtlPlayerMaxGet` are asked, so battlers in later slots don't pass on
    // such a bonus.
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        if (app.btl_chr_hp_write[i] > 0 && are_neighbours(app, idx, i))
            sum += soubi_kouka_chk(app, i, effect);
    }
    return sum;
}

/// An equipment effect that only applies to attacks with this element.
struct ElementEffect {
    // A bit from `elements`, tested with `&`, because a skill can have several elements.
    // `ElementBonus` below instead holds a single value from `element`, which is compared for
    // equality. The two must not be mixed up.
    int element;
    GearEffect effect;
};
// `gear_bonus` is passed in so that the caller decides whose equipment is read: the attacker's for
// bonuses, the target's for resistances. Each matching entry adds its value, so a skill with fire
// and wind gets both bonuses.
template <std::size_t Count>
int element_gear_bonus(int elements, const ElementEffect (&effects)[Count], auto gear_bonus) {
    int sum = 0;
    for (const auto& [element, effect] : effects)
        sum += elements & element ? gear_bonus(effect) : 0;
    return sum;
}

/// Returns the total change of one of the target's stats, in percent. If the skill has the effect
/// `bypass`, a raised stat counts as unchanged.
int target_change(const HitContext& hit, int stat, SkillCode bypass) {
    const int change = total_stat_change(hit.app, hit.target, stat);
    // The bypass removes only the target's advantage. With it, a change of +50 becomes 0, but a
    // change of -25 stays -25 and still raises the damage.
    return hit.has_effect(bypass) ? std::min(0, change) : change;
}

/// Returns the change of the attacker's MND minus the change of the target's MDEF, both in
/// percentage points. Raised stats count as positive, lowered stats as negative.
int mnd_advantage(const HitContext& hit) {
    // An attacker with +20 % MND against a target with -30 % MDEF gets 20 - (-30) = 50 percentage
    // points.
    return total_stat_change(hit.app, hit.user, stat_id::mnd) -
           target_change(hit, stat_id::mdef, SkillCode::mdef_buff_bypass);
}

/// Returns the energy bonuses from the formation of the attacker's party.
int energy_formation_bonus(const HitContext& hit, Seed& seed) {
    constexpr int kEcologyChance = 33, kEcologyPenalty = 50;
    const GameLib& app = hit.app;
    int sum = hit.formation_effect(hit.user, Formation::energy_boost, 66) +
              hit.formation_effect(hit.user, Formation::energy_point, 33) -
              hit.formation_effect(hit.user, Formation::speed_fight, 15);
    // The random number is drawn only if the formation applies, because `&&` stops before `srnd`
    // otherwise. Swapping the conditions would advance the seed for other parties too and change
    // all later rolls. With an unadjusted chance of 33, the remainders 0 to 32 trigger the
    // penalty.
    if (JinkeiKoukaChk(app, hit.user, Formation::energy_ecology) &&
        srnd(seed) % 100 < jinkei_kouka_up_chk(app, hit.user, kEcologyChance)) {
        // The penalty goes through the same adjustment as the chance, so whatever strengthens the
        // formation can affect both.
        sum -= jinkei_kouka_up_chk(app, hit.user, kEcologyPenalty);
    }
    return sum;
}

/// Returns the bonuses for energy hits of a battler on the party's side.
int party_energy_bonus(const HitContext& hit, Seed& seed) {
    constexpr ElementEffect kElementEffects[] = {
        {elements::fire, GearEffect::fire_energy_damage},
        {elements::water, GearEffect::water_energy_damage},
        {elements::earth, GearEffect::earth_energy_damage},
        {elements::wind, GearEffect::wind_energy_damage},
        {elements::dark, GearEffect::dark_energy_damage},
        {elements::light, GearEffect::light_energy_damage}};
    const GameLib& app = hit.app;
    int sum = hit.gear_bonus(GearEffect::energy_damage) +
              hit.gear_bonus(GearEffect::paired_energy_damage) +
              element_gear_bonus(hit.skill.elements, kElementEffects,
                                 [&](GearEffect effect) { return hit.gear_bonus(effect); });
    // `physical_skill_bonus` reads `skill_damage_at_full_ep` as well. It is still counted only
    // once, because a hit takes either the energy or the physical path.
    if (hit.has_full_ep()) sum += hit.gear_bonus(GearEffect::skill_damage_at_full_ep);
    if (hit.is_long_chain()) sum += hit.gear_bonus(GearEffect::energy_damage_in_long_chains);
    // This comes on top of the attacker's own `fire_energy_damage` from the table above, so a fire
    // skill can get both.
    if (hit.skill.elements & elements::fire)
        sum += hit.party_gear_bonus(GearEffect::party_fire_energy_damage);
    if (hit.is_first_turn()) sum += hit.gear_bonus(GearEffect::first_turn_energy_damage);
    if (app.btl_chr_flg2[hit.user] & battler_flag2::energy_damage_up) sum += 30;
    // Needs both the skill's first effect and the flag on the attacker. The flag alone gives
    // nothing to other skills.
    if (hit.has_first_effect(SkillCode::repeated_use_bonus) &&
        (app.btl_chr_flg2[hit.user] & battler_flag2::stronger_if_repeated))
        sum += hit.skill.param1;
    return sum + CheatValueGet(app, Cheat::energy_damage) + energy_formation_bonus(hit, seed);
}

// Both sides get the stat comparison and the target's resistance, while equipment bonuses by
// element, cheats and formations are reserved for the party's side. The seed is passed on because
// one of the formations rolls for a penalty.
int energy_bonus(const HitContext& hit, Seed& seed) {
    int sum = mnd_advantage(hit);
    if (IsBtlChr(hit.app, hit.user)) sum += party_energy_bonus(hit, seed);
    if (hit.action.command != command::item)
        sum += hit.gear_bonus(GearEffect::non_item_energy_damage);
    // Resistance is subtracted from the sum instead of being multiplied with the damage. Bonuses
    // of 80 and a resistance of 30 leave 50 percentage points.
    return sum - hit.target_gear_bonus(GearEffect::energy_resistance);
}

/// Returns by how much the attacker's ATK is raised minus by how much the target's DEF is raised,
/// in percentage points. Lowered stats count as negative. Some physical skills use MND and MDEF
/// instead.
int atk_advantage(const HitContext& hit) {
    const GameLib& app = hit.app;
    // The skill row is also filled in for actions that don't use a skill, hence the check of
    // `uses_skill()`. This replaces the comparison of ATK and DEF completely, including the
    // `mnd_buff_scaling` bonus further down.
    if (hit.action.uses_skill() && hit.skill.effect2 == SkillCode::mnd_against_mdef)
        return mnd_advantage(hit);
    if (hit.action.uses_skill() && hit.has_first_effect(SkillCode::mnd_buff_against_mdef_buff)) {
        // Unlike `mnd_advantage`, this ignores `mdef_buff_bypass`.
        return total_stat_change(app, hit.user, stat_id::mnd) -
               total_stat_change(app, hit.target, stat_id::mdef);
    }
    int sum = total_stat_change(app, hit.user, stat_id::atk) -
              target_change(hit, stat_id::def, SkillCode::def_buff_bypass);
    // Adds raised MND on top of ATK, but lowered MND costs nothing. With ATK at +20, DEF unchanged
    // and MND at +30, the result is 50; with MND at -30 it stays 20.
    if (hit.has_effect(SkillCode::mnd_buff_scaling))
        sum += std::max(0, total_stat_change(app, hit.user, stat_id::mnd));
    return sum;
}

// Called only for `command::physical_skill`, so normal attacks and other physical hits get none of
// these bonuses.
int physical_skill_bonus(const HitContext& hit) {
    int sum = hit.gear_bonus(GearEffect::physical_skill_damage);
    if (IsBreakSkill(hit.action.skill))
        sum += hit.gear_bonus(GearEffect::physical_break_skill_damage);
    // Both effects add up if the equipment has them: one is specific to physical skills, the other
    // also exists for energy hits.
    if (hit.has_full_ep())
        sum += hit.gear_bonus(GearEffect::physical_skill_damage_at_full_ep) +
               hit.gear_bonus(GearEffect::skill_damage_at_full_ep);
    if (hit.app.btl_chr_pos[hit.user] == row::back)
        sum += hit.gear_bonus(GearEffect::back_row_physical_skill_damage);
    if (hit.is_long_chain())
        sum += hit.gear_bonus(GearEffect::physical_skill_damage_in_long_chains);
    return sum;
}

/// Returns the bonuses for a physical hit of a party member, from its own equipment and that of the
/// other members.
int member_physical_bonus(const HitContext& hit) {
    constexpr int kEnergyBoostPenalty = 50;  // this formation strengthens only energy skills
    const GameLib& app = hit.app;
    const int target_status = app.btl_chr_stat[hit.target];
    int sum = hit.action.command == command::physical_skill ? physical_skill_bonus(hit) : 0;
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        // The attacker is skipped, so `ally_physical_damage` on its own equipment strengthens only
        // the others. An ally who also stands next to the attacker can contribute again through
        // the neighbour bonus below.
        if (i != hit.user && app.btl_chr_hp[i] > 0)
            sum += soubi_kouka_chk(app, i, GearEffect::ally_physical_damage);
    }
    sum += neighbour_gear_bonus(app, hit.user, GearEffect::neighbour_physical_damage);
    // This check and the next one are independent. A target that has an ailment and lowered DEF
    // triggers both bonuses.
    if (target_status & ailment::common_ailments)
        sum += hit.gear_bonus(GearEffect::physical_damage_to_ailing_targets);
    if (target_status & ailment::def_down)
        sum += hit.gear_bonus(GearEffect::physical_damage_to_def_debuffed_targets);
    return sum + hit.gear_bonus(GearEffect::physical_damage) +
           hit.gear_bonus(GearEffect::paired_physical_damage) -
           hit.formation_effect(hit.user, Formation::energy_boost, kEnergyBoostPenalty);
}

// The bonuses are tiered by attacker: every attacker gets the stat comparison, `IsBtlPlayer` adds
// what only party members get, and `IsBtlChr` adds what applies to the party's whole side.
int physical_bonus(const HitContext& hit, Seed& seed) {
    const GameLib& app = hit.app;
    int sum = atk_advantage(hit);
    if (IsBtlPlayer(app, hit.user)) sum += member_physical_bonus(hit);
    if (IsBtlChr(app, hit.user)) {
        sum += CheatValueGet(app, Cheat::physical_damage);
        if (hit.is_first_turn()) sum += hit.gear_bonus(GearEffect::first_turn_physical_damage);
    }
    // Normal attacks have their own set of bonuses, which also receives the seed. The call
    // therefore belongs to the order in which random numbers are used.
    if (hit.action.command == command::attack)
        sum += BtlNormalAttackDamageUpChk(app, hit.action, hit.user, seed);
    return sum - hit.target_gear_bonus(GearEffect::physical_resistance);
}

/// An element, and the code of skills that deal more damage to battlers of this element.
struct ElementBonus {
    // A single value from `element`, compared with the battler's element. It is not a bit mask
    // like `ElementEffect::element`.
    int element;
    SkillCode code;
};

/// Returns the bonus of a skill that deals more damage to party members of an element. The codes
/// for "targets" also work against enemies.
int skill_bonus_against_party(const HitContext& hit) {
    constexpr ElementBonus kElementBonuses[] = {
        {element::water, SkillCode::damage_to_water_members},
        {element::wind, SkillCode::damage_to_wind_targets},
        {element::fire, SkillCode::damage_to_fire_members},
        {element::earth, SkillCode::damage_to_earth_targets}};
    const auto* entry = std::ranges::find(kElementBonuses, hit.app.btl_ply_zoku[hit.target],
                                          &ElementBonus::element);
    // Elements without an entry in the table, such as `element::none`, get no bonus.
    if (entry == std::end(kElementBonuses)) return 0;
    // The first effect takes its bonus from `param1`, the second from `param2`. If both effects
    // have the matching code, only the first one counts.
    if (hit.skill.effect1 == entry->code) return hit.skill.param1;
    return hit.skill.effect2 == entry->code ? hit.skill.param2 : 0;
}

/// Returns the damage reduction from equipment that protects the rows behind its wearer. These
/// include the middle row only if the wearer was in the front row when the battle began.
int rear_protection(const HitContext& hit) {
    const int row = battler_row(hit.app, hit.target);
    const bool was_wearer_in_front = hit.app.ForwardSoubiFlg;
    const bool is_protected = row == row::back || (row == row::middle && was_wearer_in_front);
    return is_protected ? hit.party_gear_bonus(GearEffect::damage_reduction_for_rows_behind) : 0;
}

int bonus_against_party(const HitContext& hit) {
    const GameLib& app = hit.app;
    const int idx = hit.target;
    // Both stats have to be at the upper limit at the same moment; one step less on either of them
    // gives nothing.
    const auto are_at_max = [&](int stat, int other_stat) {
        return stat_change(app, idx, stat) == kMaxStatChange &&
               stat_change(app, idx, other_stat) == kMaxStatChange;
    };
    // `damage_dealt_and_taken` is also read in `general_gear_bonus`. There it raises the damage
    // that its wearer deals, here the damage that the wearer takes.
    int sum = hit.target_gear_bonus(GearEffect::damage_taken_increase) +
              hit.target_gear_bonus(GearEffect::damage_dealt_and_taken);
    // The two reductions share the DEF condition but are checked separately. If DEF, MDEF and MND
    // are all at the limit, both are subtracted.
    if (are_at_max(stat_id::def, stat_id::mdef))
        sum -= hit.target_gear_bonus(GearEffect::damage_reduction_at_max_def_and_mdef_buff);
    if (are_at_max(stat_id::def, stat_id::mnd))
        sum -= hit.target_gear_bonus(GearEffect::damage_reduction_at_max_def_and_mnd_buff);
    return sum + skill_bonus_against_party(hit) - rear_protection(hit);
}

int skill_bonus_against_enemy(const HitContext& hit, int element) {
    constexpr ElementBonus kElementBonuses[] = {
        {element::none, SkillCode::damage_to_non_elemental_enemies},
        {element::fire, SkillCode::damage_to_fire_enemies},
        {element::water, SkillCode::damage_to_water_enemies},
        {element::earth, SkillCode::damage_to_earth_targets},
        {element::wind, SkillCode::damage_to_wind_targets}};
    int sum = 0;
    // Only the skill's first effect is compared, and each element appears once in the table, so at
    // most one entry adds `param1`.
    for (const ElementBonus& entry : kElementBonuses) {
        if (element == entry.element && hit.has_first_effect(entry.code)) sum += hit.skill.param1;
    }
    // Enemies without an element also count as non-water here.
    if (element != element::water && hit.has_first_effect(SkillCode::damage_to_non_water_enemies))
        sum += hit.skill.param1;
    // Only one of these two bonuses applies, even if the skill has several elements.
    if (hit.skill.elements & elements::fire) {
        // Fire takes precedence: a skill with fire and water gets only the fire bonus.
        sum += hit.gear_bonus(GearEffect::fire_skill_damage_to_enemies);
    } else if (hit.skill.elements & (elements::water | elements::earth)) {
        sum += hit.gear_bonus(GearEffect::water_and_earth_skill_damage_to_enemies);
    }
    return sum;
}

int bonus_against_enemy(const HitContext& hit, bool energy) {
    const GameLib& app = hit.app;
    const int element = BtlChrZokuGet(app, hit.target);
    const SkillRow& skill = hit.skill;
    int sum = 0;
    // In these monster groups, energy hits lose 50 percentage points. This is one more summand and
    // halves the damage only if the other modifiers add up to 0.
    if (energy && GDAT::magicDamageHalfGroup.contains(get(app, saved::monster_group))) sum -= 50;
    for (const ElementSlayer& slayer : GDAT::soubiMonZokuDamUpTbl) {
        if (slayer.element == element) sum += hit.gear_bonus(slayer.effect);
    }
    if (hit.action.uses_skill()) sum += skill_bonus_against_enemy(hit, element);
    // The number of ailments and lowered stats only decides whether the bonus applies. Five of
    // them give no more than one.
    if (GetIjyouAllNum(app, hit.target) + GetStatusDownAllNum(app, hit.target) > 0) {
        sum += hit.gear_bonus(GearEffect::damage_to_weakened_enemies);
    }
    // The limit is in `param3` and the bonus in `param1`, whichever of the two effects has the
    // code.
    if (hit.has_effect(SkillCode::damage_in_long_chains) && app.skl_combo_draw_num >= skill.param3)
        sum += skill.param1;
    // The hit count has to match exactly; a higher count gives nothing. `mark_used_bonuses` sets
    // the counter back to 0 for hits that are really dealt.
    if (hit.has_effect(SkillCode::damage_at_hit_count) && app.SkillHitNum == skill.param2)
        sum += skill.param1;
    // An enemy that covers a single area gives no bonus at all, not one times the value. With a
    // `param1` of 10 and equipment worth 5, an enemy with three areas gives 3 * (10 + 5) = 45.
    if (const int areas = BtlEmyAreaPlacedCount(app, hit.target); areas > 1) {
        sum += areas * ((hit.has_first_effect(SkillCode::damage_by_enemy_size) ? skill.param1 : 0) +
                        hit.gear_bonus(GearEffect::damage_by_enemy_size));
    }
    const int turn = app.btl_chr_turn[hit.user];
    if ((hit.has_first_effect(SkillCode::damage_on_first_turn) && turn == 1) ||
        (hit.has_first_effect(SkillCode::damage_on_second_turn) && turn == 2))
        sum += skill.param1;
    // One of several first-turn effects. This one adds to `first_turn_damage` and to the energy or
    // physical variant, which are read elsewhere in the sum.
    if (hit.is_first_turn()) sum += hit.gear_bonus(GearEffect::first_turn_damage_to_enemies);
    return sum;
}

/// Returns the bonuses for the skill of a party member. They depend on the skill's elements and
/// cost and, for a break skill, on its level.
int own_skill_bonus(const HitContext& hit) {
    constexpr ElementEffect kElementEffects[] = {{elements::fire, GearEffect::fire_skill_damage},
                                                 {elements::water, GearEffect::water_skill_damage},
                                                 {elements::earth, GearEffect::earth_skill_damage},
                                                 {elements::wind, GearEffect::wind_skill_damage},
                                                 {elements::dark, GearEffect::dark_skill_damage},
                                                 {elements::light, GearEffect::light_skill_damage}};
    const GameLib& app = hit.app;
    const int elements = hit.skill.elements, skill = hit.action.skill;
    // The lambda adds `elemental_skill_damage` to each element's own effect, so it is counted once
    // per element of the skill. A skill with fire and wind gets it twice.
    int sum = element_gear_bonus(elements, kElementEffects, [&](GearEffect effect) {
        return hit.gear_bonus(effect) + hit.gear_bonus(GearEffect::elemental_skill_damage);
    });
    if (elements == 0) sum += hit.gear_bonus(GearEffect::non_elemental_skill_damage);
    // The battler's element is a plain value, while the skill's elements are bits. `GetZokuBit`
    // converts it for the comparison, and battlers without an element are excluded before that.
    const int own_element = BtlChrInitZokuGet(app, hit.user);
    if (own_element > element::none && (elements & GetZokuBit(own_element)))
        sum += hit.gear_bonus(GearEffect::own_element_skill_damage);
    // `skill_cost_and_damage` raises the cost by its full value, but the damage only by half of it.
    sum += hit.gear_bonus(GearEffect::skill_cost_and_damage) / 2 +
           hit.gear_bonus(GearEffect::skill_damage) +
           hit.gear_bonus(GearEffect::damage_by_skill_cost) * hit.skill.cost / 10;
    // `sp_skill_dam_hosei` calculates a position within the break skills from the skill number, so
    // it may only be called after this check.
    if (IsBreakSkill(skill)) {
        if (GetSkillTargetType(app, skill, hit.user) == range_code::single)
            sum += hit.gear_bonus(GearEffect::single_target_break_skill_damage);
        sum += sp_skill_dam_hosei(app, hit.user, skill);
    }
    return sum;
}

/// Returns the bonus that equipment worn in the back row gives to the rows ahead.
int back_row_support(const GameLib& app) {
    // The values of several wearers add up: two with 10 each give 20. `row_bonus` adds this sum
    // for attackers in the middle and front rows, but not for those in the back row.
    int sum = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (battler_row(app, idx) == row::back)
            sum += soubi_kouka_chk(app, idx, GearEffect::damage_for_rows_ahead);
    }
    return sum;
}

/// Returns the bonuses that depend on the attacker's row, except `GearEffect::front_row_damage`,
/// which companions don't get (see `general_gear_bonus`).
int row_bonus(const HitContext& hit) {
    const int row = battler_row(hit.app, hit.user);
    if (row == row::back)
        return hit.gear_bonus(GearEffect::back_row_damage) +
               hit.formation_effect(hit.user, Formation::phalanx, 20);
    if (row == row::middle)
        return hit.gear_bonus(GearEffect::middle_row_damage) + back_row_support(hit.app);
    // Everything below is for the front row, because the other two rows have already returned.
    // `castle_wall` lowers the damage dealt from here; its protective side for targets in the
    // front row is in `formation_bonus`.
    return hit.gear_bonus(GearEffect::additional_front_row_damage) +
           hit.formation_effect(hit.user, Formation::point_attack, 100) -
           hit.formation_effect(hit.user, Formation::castle_wall, 33) -
           hit.formation_effect(hit.user, Formation::energy_point, 50) + back_row_support(hit.app);
}

/// Returns the bonuses that depend on how much HP and EP the attacker and its target have lost or
/// have left.
int health_bonus(const HitContext& hit) {
    const GameLib& app = hit.app;
    const int user = hit.user, max_hp = app.btl_chr_hp_max[user],
              hp_and_ep_bonus = hit.gear_bonus(GearEffect::damage_by_lost_hp_and_ep);
    // The combined effect for HP and EP is capped at its own value. With a bonus of 40, half of
    // the HP and three quarters of the EP lost, the parts are 20 and 30, and 40 instead of 50 is
    // added. The three separate effects have no shared cap.
    int sum =
        bonus_by_lost_hp(app, hit.gear_bonus(GearEffect::damage_by_lost_hp), user) +
        bonus_by_lost_hp(app, hit.gear_bonus(GearEffect::damage_by_target_lost_hp), hit.target) +
        bonus_by_lost_ep(app, hit.gear_bonus(GearEffect::damage_by_lost_ep), user) +
        std::min(hp_and_ep_bonus, bonus_by_lost_hp(app, hp_and_ep_bonus, user) +
                                      bonus_by_lost_ep(app, hp_and_ep_bonus, user));
    if (hit.has_full_hp(user)) sum += hit.gear_bonus(GearEffect::damage_at_full_hp);
    if (hit.has_full_hp(hit.target)) sum += hit.gear_bonus(GearEffect::damage_to_full_hp_targets);
    // The limit is inclusive: with a maximum of 1000 HP, the bonus applies at 250 HP or less.
    const bool has_low_hp = app.btl_chr_hp_write[user] <= max_hp * 25 / 100;
    if (has_low_hp) sum += hit.gear_bonus(GearEffect::damage_at_low_hp);
    // This deliberately differs from `has_full_hp`, which reads `btl_chr_hp_write`. HP lost during
    // the action itself don't cancel this bonus.
    const bool had_full_hp = app.btl_chr_hp[user] >= max_hp;  // before this action
    if (had_full_hp && hit.has_full_ep())
        sum += hit.gear_bonus(GearEffect::damage_at_full_hp_and_ep);
    return sum;
}

int ailment_bonus(const HitContext& hit) {
    const int user_status = hit.app.btl_chr_stat[hit.user],
              target_status = hit.app.btl_chr_stat[hit.target];
    // The mask removes other states, such as raised stats, before the bits are counted.
    const int harmful_states = user_status & (ailment::common_ailments | kLoweredStats);
    // The bonus is paid per set bit: with a value of 10, one ailment and one lowered stat give 20.
    // How far a stat is lowered makes no difference. `std::popcount` accepts only unsigned types,
    // hence the cast.
    int sum = hit.gear_bonus(GearEffect::damage_per_own_ailment_or_debuff) *
              std::popcount(static_cast<unsigned>(harmful_states));
    // A fixed bonus that is added once, on top of the bonus per ailment above.
    if (user_status & ailment::common_ailments)
        sum += hit.gear_bonus(GearEffect::damage_with_ailment);
    if (target_status & ailment::common_ailments)
        sum += hit.gear_bonus(GearEffect::damage_to_ailing_targets);
    if (target_status & kLoweredStats)
        sum += hit.gear_bonus(GearEffect::damage_to_debuffed_targets);
    return sum;
}

// Defeated enemies are skipped, so the bonus can start in the middle of a battle, once the last
// enemy of another element has fallen. Without any living enemy the result is true.
bool has_only_earth_enemies(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && BtlChrZokuGet(app, idx) != element::earth) return false;
    }
    return true;
}

/// Returns the bonuses that depend on the target and on the enemies that are still alive.
int target_bonus(const HitContext& hit) {
    constexpr int kHuntBonus = 70;
    const GameLib& app = hit.app;
    const int enemy_count = BtlLivingCountGet(app, BattlerGroup::enemies);
    int sum = 0;
    if (IsBtlPlayer(app, hit.user)) {
        // The product applies to every hit of the action. With a value of 5 and three targets,
        // each target takes 15 percentage points more.
        sum += hit.gear_bonus(GearEffect::damage_per_target) * hit.action.target_count;
        // The order of the arguments matters: the question is whether the target plans to act
        // against the attacker.
        if (plans_to_target(app, hit.target, hit.user))
            sum += hit.gear_bonus(GearEffect::damage_to_aggressors);
        if (battler_column(app, hit.user) == battler_column(app, hit.target))
            sum += hit.gear_bonus(GearEffect::damage_in_own_column);
    }
    // The mark itself gives 70 points to every attacker on the party's side, companions included.
    // Equipment only adds to this.
    if (app.btl_chr_flg2[hit.target] & battler_flag2::hunted)
        sum += hit.gear_bonus(GearEffect::damage_to_hunt_marked_targets) + kHuntBonus;
    if (hit.has_first_effect(SkillCode::power_per_enemy)) sum += hit.skill.param1 * enemy_count;
    if (hit.has_first_effect(SkillCode::party_damage_to_last_enemy) && enemy_count == 1)
        sum += hit.skill.param1;
    if (has_only_earth_enemies(app))
        sum += hit.party_gear_bonus(GearEffect::damage_to_earth_only_groups);
    return sum;
}

/// Returns the bonuses that depend on the turns and hits so far, and on how many enemies the
/// attacker has defeated.
int battle_progress_bonus(const HitContext& hit) {
    const GameLib& app = hit.app;
    int sum = 0;
    // The product has no upper limit here, so it keeps growing with the length of the battle.
    if (IsBtlPlayer(app, hit.user))
        sum += hit.gear_bonus(GearEffect::damage_by_battle_turns) * app.btl_all_trun;
    if (hit.is_first_turn()) sum += hit.gear_bonus(GearEffect::first_turn_damage);
    // Includes the first turn, on which `first_turn_damage` is added as well.
    if (app.btl_chr_turn[hit.user] <= 3)
        sum += hit.gear_bonus(GearEffect::damage_in_first_three_turns);
    // Counts the hits that the skill is going to add, not only those already made. With a chain of
    // 7 and a skill that adds 3, the sum reaches 10 and the bonus applies.
    if (app.skl_combo_num + GetBtlComboAddNum(app, hit.user, hit.action.skill) >= 10)
        sum += hit.gear_bonus(GearEffect::damage_from_tenth_hit);
    return sum + app.btlKillEmyValue[hit.user] * hit.gear_bonus(GearEffect::damage_per_kill);
}

/// Returns the bonuses from the attacker's allies.
int ally_bonus(const HitContext& hit) {
    const GameLib& app = hit.app;
    int sum = hit.party_gear_bonus(GearEffect::party_damage) +
              neighbour_gear_bonus(app, hit.user, GearEffect::neighbour_damage) +
              hit.gear_bonus(GearEffect::damage_per_living_member) *
                  BtlLivingCountGet(app, BattlerGroup::party);
    // `companion_damage` is worn by the master, not by the companion, so it is looked up through
    // `btl_master_idx`.
    if (is_summoned(app, hit.user))
        sum += soubi_kouka_chk(app, app.btl_master_idx[hit.user], GearEffect::companion_damage);
    return sum;
}

/// Returns the bonuses of the attacker's equipment that apply to all hits. Frailty is one of them:
/// it limits the wearer's HP, but its value is also a damage bonus.
int general_gear_bonus(const HitContext& hit) {
    // Counts with `CountedChanges::ranks`, while the skill codes for raised stats call the same
    // function with its default setting.
    const int raised_steps = GetStatusUpAllNum(hit.app, hit.user, CountedChanges::ranks);
    int sum = hit.gear_bonus(GearEffect::damage) + hit.gear_bonus(GearEffect::frailty) +
              hit.gear_bonus(GearEffect::damage_dealt_and_taken) +
              hit.gear_bonus(GearEffect::damage_per_buff) * raised_steps;
    if (IsBtlPlayer(hit.app, hit.user) && hit.app.btl_chr_pos[hit.user] == row::front)
        sum += hit.gear_bonus(GearEffect::front_row_damage);
    return sum;
}

/// Returns the damage bonus of equipment that only works while the actor's ATK and AGL are fully
/// raised. `mark_used_bonuses` makes sure that both return to normal afterwards.
int max_stats_bonus(const HitContext& hit) {
    // The stats are those of `action.actor`, but the equipment is that of `user`.
    const int actor = hit.action.actor,
              bonus = hit.gear_bonus(GearEffect::damage_at_max_atk_and_agl_buff);
    const bool is_at_max = stat_change(hit.app, actor, stat_id::atk) == kMaxStatChange &&
                           stat_change(hit.app, actor, stat_id::agl) == kMaxStatChange;
    // `mark_used_bonuses` treats any result other than 0 as a sign that the bonus was used. A case
    // that gives no bonus therefore has to return exactly 0.
    return is_at_max ? bonus : 0;
}

int party_attacker_bonus(const HitContext& hit) {
    int sum = general_gear_bonus(hit) + target_bonus(hit) + battle_progress_bonus(hit) +
              ally_bonus(hit) + row_bonus(hit) + health_bonus(hit) + ailment_bonus(hit) +
              max_stats_bonus(hit);
    if (hit.action.uses_skill()) sum += own_skill_bonus(hit);
    const bool is_follow_up = hit.app.isJakutenTuigekiEnd;
    // A follow-up can be strengthened by the skill before it. That skill is read from
    // `keepSkillIdx`, since the context's `skill` already belongs to the current action. Only its
    // first effect is considered.
    if (is_follow_up) {
        const SkillRow previous_skill = skill_row(hit.app.keepSkillIdx);
        if (previous_skill.effect1 == SkillCode::damage_of_next_follow_up)
            sum += previous_skill.param1;
    }
    return sum;
}

// One battler with this flag is enough. Several don't add up, because the caller adds a fixed 35
// once.
bool has_side_damage_boost(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_flg2[idx] & battler_flag2::boosts_side_damage) return true;
    }
    return false;
}

/// Returns by how much the target's equipment reduces the damage from enemies of the attacker's
/// element.
int enemy_element_resistance(const HitContext& hit) {
    switch (BtlChrZokuGet(hit.app, hit.user)) {
        case element::fire:
            return hit.target_gear_bonus(GearEffect::fire_enemy_resistance);
        case element::water:
            return hit.target_gear_bonus(GearEffect::water_enemy_resistance);
        case element::earth:
            return hit.target_gear_bonus(GearEffect::earth_enemy_resistance);
        default:
            return 0;
    }
}

int enemy_attacker_bonus(const HitContext& hit) {
    // Earth and wind share one equipment effect but have separate entries, so a skill with both
    // elements is reduced by this effect twice.
    constexpr ElementEffect kSkillElementGuards[] = {
        {elements::fire, GearEffect::fire_resistance},
        {elements::water, GearEffect::water_resistance},
        {elements::earth, GearEffect::earth_and_wind_resistance},
        {elements::wind, GearEffect::earth_and_wind_resistance},
        {elements::dark, GearEffect::dark_resistance},
        {elements::light, GearEffect::light_resistance}};
    constexpr int kDamagePerCharge = 15, kSideDamageBoost = 35;
    const GameLib& app = hit.app;
    const auto guard_bonus = [&](GearEffect effect) { return hit.target_gear_bonus(effect); };
    int sum = app.btl_ply_enazi[hit.user];  // 1 % for each point of stored energy
    // The charges are counted per battler: an attacker with three charges gets 3 * 15 = 45 points.
    // The code has to be in the skill's second effect.
    if (hit.skill.effect2 == SkillCode::damage_per_charge)
        sum += kDamagePerCharge * app.skl_count[hit.user];
    // This depends on the element of the enemy itself, and the next reduction on the elements of
    // its skill. A fire enemy with a fire skill meets both resistances.
    sum -= enemy_element_resistance(hit);
    if (hit.action.uses_skill())
        sum -= element_gear_bonus(hit.skill.elements, kSkillElementGuards, guard_bonus);
    if (BtlEmyAreaPlacedCount(app, hit.user) > 1)
        sum -= guard_bonus(GearEffect::multi_area_enemy_resistance);
    if (has_side_damage_boost(app)) sum += kSideDamageBoost;
    return sum;
}

// Looks through all slots after the party members up to the end of the battler list, so the
// enemies' slots are included. `damage_per_party_companion` uses `BtlLivingCountGet` instead.
int companion_count(const GameLib& app) {
    int count = 0;
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        count += is_summoned(app, idx) && app.btl_chr_hp_write[idx] > 0;
    }
    return count;
}

/// Returns the number of living allies of the actor, which has to be on the party's side.
int ally_count(const HitContext& hit) {
    int count = 0;
    // The actor is excluded by its index. An actor on the other side would never be skipped, which
    // is why this works only for the party's side.
    for (int idx = 0; idx < hit.app.btl_ply_max; ++idx)
        count += idx != hit.action.actor && hit.app.btl_chr_hp_write[idx] > 0;
    return count;
}

/// Returns how many living allies stand next to the actor, which has to be on the party's side.
int neighbour_count(const HitContext& hit) {
    int count = 0;
    for (int idx = 0; idx < hit.app.btl_ply_max; ++idx) {
        count +=
            hit.app.btl_chr_hp_write[idx] > 0 && are_neighbours(hit.app, hit.action.actor, idx);
    }
    return count;
}

bool is_aimed_at(const HitContext& hit) {
    // `btl_chr_skill_tag` holds an area, not a battler. A battler on the party's side has its area
    // stored and can be compared directly. For enemies, the area is translated into the battler
    // that occupies it, because an enemy can cover several areas.
    const int area = hit.app.btl_chr_skill_tag[hit.user];
    return IsBtlChr(hit.app, hit.target) ? hit.app.btl_chr_area[hit.target] == area
                                         : BtlEmyAreaIdxGet(hit.app, area) == hit.target;
}

/// Returns a bonus that grows as the target's next turn gets closer. It is 0 if the target has to
/// wait for a whole turn or longer.
int early_turn_bonus(const HitContext& hit) {
    const int turn_length = average_turn_length(hit.app);
    const int turn_counter = hit.app.btl_act_que_time_cnt[hit.target];
    // With a `param1` of 40, a turn length of 100 and a counter of 25, the bonus is 40 * 75 / 100
    // = 30. At a counter of 0 it is the full 40.
    return turn_counter < turn_length
               ? hit.skill.param1 * (turn_length - turn_counter) / turn_length
               : 0;
}

int raised_steps(const GameLib& app, int idx, int stat) {
    // Lowered stats count as 0, so that in a sum of several stats a lowered one doesn't cancel a
    // raised one.
    return std::max(0, stat_change(app, idx, stat)) / kStatStep;
}

/// Returns the bonus that a skill's first effect gives in certain situations.
int first_effect_bonus(const HitContext& hit) {
    const GameLib& app = hit.app;
    const SkillRow& skill = hit.skill;
    const int user = hit.user, target = hit.target, target_status = app.btl_chr_stat[target];
    // The usual layout is a bonus in `param1` and, if needed, a limit or number in `param3`. Cases
    // that don't use these two helpers differ from this layout or use a fixed bonus.
    const auto bonus_if = [&](bool condition) { return condition ? skill.param1 : 0; };
    const auto bonus_times = [&](int count) { return skill.param1 * count; };
    // A result of 0 has a meaning for `situational_bonus`: it then tries the second effect. This
    // covers both unmet conditions and codes without a case here.
    switch (skill.effect1) {
        // Positions.
        case SkillCode::damage_from_front_row:
            return bonus_if(battler_row(app, user) == row::front);
        case SkillCode::damage_to_front_row:
            return bonus_if(battler_row(app, target) == row::front);
        case SkillCode::damage_to_middle_row:
            return bonus_if(battler_row(app, target) == row::middle);
        case SkillCode::damage_to_back_row:
            return bonus_if(battler_row(app, target) == row::back);
        case SkillCode::damage_to_first_column:
            return bonus_if(battler_column(app, target) == 0);
        case SkillCode::damage_to_main_target:
            return bonus_if(is_aimed_at(hit));

        // HP, EP and gauge.
        case SkillCode::damage_above_hp_percent:
            // The roles are swapped compared with the next case: `param1` is the limit in percent
            // and `param3` the bonus.
            return app.btl_chr_hp_write[user] >= BtlHpCalc(app.btl_chr_hp_max[user], skill.param1)
                       ? skill.param3
                       : 0;
        case SkillCode::damage_above_hp_amount:
            return bonus_if(app.btl_keep_hp >= skill.param3);
        case SkillCode::damage_at_full_hp:
            return bonus_if(hit.has_full_hp(user));
        case SkillCode::damage_at_full_ep:
            return hit.has_full_ep() ? 25 : 0;
        case SkillCode::damage_at_full_hp_and_ep:
            return bonus_if(hit.has_full_hp(user) && hit.has_full_ep());
        case SkillCode::damage_at_full_gauge:
            return app.btl_keep_bp == kFullBreakGauge ? 50 : 0;
        case SkillCode::damage_by_gauge:
            // Grows with each point of the kept gauge value and needs no minimum.
            return bonus_times(app.btl_keep_bp);
        case SkillCode::damage_by_lost_hp:
            return bonus_by_lost_hp(app, skill.param1, hit.action.actor);
        case SkillCode::damage_to_full_hp_targets:
            // Compares the HP from before the action, in contrast to `has_full_hp`, which reads
            // `btl_chr_hp_write`.
            return bonus_if(app.btl_chr_hp[target] == app.btl_chr_hp_max[target]);
        case SkillCode::damage_to_low_hp_targets:  // the third parameter is both limit and bonus
            return app.btl_chr_hp_write[target] <
                           BtlHpCalc(app.btl_chr_hp_max[target], skill.param3)
                       ? skill.param3
                       : 0;

        // Raised and lowered stats.
        case SkillCode::damage_per_buff:
        case SkillCode::damage_per_buff_2:
            return bonus_times(GetStatusUpAllNum(app, user));
        case SkillCode::damage_per_own_debuff:
            return bonus_times(GetStatusDownAllNum(app, user));
        case SkillCode::damage_per_atk_and_agl_buff:
            return bonus_times(raised_steps(app, user, stat_id::atk) +
                               raised_steps(app, user, stat_id::agl));
        case SkillCode::damage_with_atk_buff:
            return bonus_if(stat_change(app, user, stat_id::atk) > 0);
        case SkillCode::damage_with_mnd_buff:
            return bonus_if(stat_change(app, user, stat_id::mnd) > 0);
        case SkillCode::damage_with_agl_buff:
            return bonus_if(stat_change(app, user, stat_id::agl) > 0);
        case SkillCode::damage_with_def_buff:
            // Unlike the three cases above, this tests the status bit instead of the size of the
            // stat change.
            return bonus_if(app.btl_chr_stat[user] & ailment::def_up);
        case SkillCode::damage_to_debuffed_targets:
            return bonus_if(GetStatusDownAllNum(app, target) > 0);

        // Ailments.
        case SkillCode::damage_to_ailing_targets:
            return target_status & ailment::common_ailments ? 30 : 0;
        case SkillCode::damage_to_confused_targets:
            return bonus_if(target_status & ailment::confusion);
        case SkillCode::damage_to_poisoned_targets:
            return bonus_if(target_status & ailment::any_poison);
        case SkillCode::damage_to_poisoned_and_paralysed_targets:
            // Poison is required, and paralysis only doubles the bonus. With a `param1` of 20,
            // poison alone gives 20, both give 40, and paralysis alone gives 0.
            if (!(target_status & ailment::any_poison)) return 0;
            return bonus_times(target_status & ailment::paralysis ? 2 : 1);
        case SkillCode::damage_per_transferred_ailment:
            return bonus_times(app.pasteCount);

        // Allies, companions and the number of targets.
        case SkillCode::damage_per_ally:
            return bonus_times(ally_count(hit));
        case SkillCode::damage_per_neighbour:
            return bonus_times(neighbour_count(hit));
        case SkillCode::damage_per_party_companion:
            return bonus_times(BtlLivingCountGet(app, BattlerGroup::summoned));
        case SkillCode::damage_to_companions:
            return bonus_if(is_summoned(app, target));
        case SkillCode::damage_to_last_enemy:
            return bonus_if(BtlLivingCountGet(app, BattlerGroup::enemies) == 1);
        case SkillCode::damage_to_four_targets:
            return bonus_if(app.tag_set_idx_max_kp == 4);
        case SkillCode::damage_at_target_count:
            // The number of targets has to match exactly; more targets than `param3` give nothing.
            return bonus_if(app.tag_set_idx_max_kp == skill.param3);

        // Other situations.
        case SkillCode::damage_without_chain:
            return bonus_if(app.skl_combo_draw_num_sub == 0);
        case SkillCode::damage_as_follow_up:
            return bonus_if(app.isJakutenTuigekiEnd);
        case SkillCode::damage_before_target_turn:
            return early_turn_bonus(hit);
        case SkillCode::damage_per_item_owned:
            // Here `param3` selects the item, and each one owned adds `param1`.
            return bonus_times(get_have_item_num(app, skill.param3));
        case SkillCode::damage_per_stored_energy:
            return bonus_times(app.btl_ply_enazi[user]);
        default:
            return 0;
    }
}

/// Like `first_effect_bonus`, but for the second effect, which supports fewer effect codes.
int second_effect_bonus(const HitContext& hit) {
    const SkillRow& skill = hit.skill;
    // Even for the second effect, these conditional bonuses come from `param1`. Only
    // `damage_to_main_target` uses `param2`, so that code reads a different parameter depending on
    // which effect it is in.
    const auto bonus_if = [&](bool condition) { return condition ? skill.param1 : 0; };
    switch (skill.effect2) {
        case SkillCode::damage_to_main_target:
            return is_aimed_at(hit) ? skill.param2 : 0;
        case SkillCode::damage_per_companion:
            return skill.param1 * companion_count(hit.app);
        case SkillCode::damage_above_hp_amount:
            return bonus_if(hit.app.btl_keep_hp >= skill.param3);
        case SkillCode::damage_at_full_hp:
            return bonus_if(hit.has_full_hp(hit.user));
        case SkillCode::damage_at_full_hp_and_ep:
            return bonus_if(hit.has_full_hp(hit.user) && hit.has_full_ep());
        default:
            return 0;
    }
}

/// Returns the bonus that the skill gets in the current situation. Only one of its two effects
/// counts.
int situational_bonus(const HitContext& hit) {
    const int bonus = first_effect_bonus(hit);
    // The second effect is a fallback, not an addition. If the effects are worth 15 and 20, the
    // result is 15; the 20 count only if the first effect gives 0.
    return bonus ? bonus : second_effect_bonus(hit);
}

int formation_bonus(const HitContext& hit) {
    // `berserker` is checked for both battlers, as it makes its members deal and take more damage.
    // If both stand in such a formation, the hit gets twice the rate.
    int sum = hit.formation_effect(hit.user, Formation::berserker, 15) +
              hit.formation_effect(hit.target, Formation::berserker, 15) -
              hit.formation_effect(hit.user, Formation::life_save, 25) +
              hit.formation_effect(hit.target, Formation::special_attacker, 25);
    // The wall protects only targets in the front row. The price for it, less damage dealt from
    // that row, is in `row_bonus`.
    if (battler_row(hit.app, hit.target) == row::front)
        sum -= hit.formation_effect(hit.target, Formation::castle_wall, 33);
    return sum;
}

/// Returns the damage modifiers from states of the attacker and the target that apply to all kinds
/// of damage.
int state_bonus(const HitContext& hit) {
    const GameLib& app = hit.app;
    const int user = hit.user, target = hit.target, status = app.btl_chr_stat[target];
    int sum = app.btl_turn_dam_up[user];
    // Only reads the bonus. That it was used is recorded by `mark_used_bonuses`, so calculating
    // the damage in advance doesn't use it up.
    if (app.btl_chr_flg3[user] & battler_flag3::next_damage_up) sum += app.BtlNextDamUpValue[user];
    // Both states work in both directions: a reckless battler deals and takes 50 points more, a
    // cautious one deals and takes 50 less. Two reckless battlers give 100, while a reckless
    // attacker and a cautious target cancel out.
    for (const int idx : {user, target}) {
        if (app.btl_chr_flg[idx] & battler_flag::reckless) sum += 50;
        if (app.btl_chr_flg3[idx] & battler_flag3::cautious) sum -= 50;
    }
    if (app.btl_chr_flg2[target] & (battler_flag2::large_variant | battler_flag2::rapid_variant))
        sum += hit.gear_bonus(GearEffect::damage_to_variants);
    // A turned target takes more damage only from the opposing side, not from hits by its own
    // allies.
    const bool is_attacked_from_behind =
        app.btl_chr_vector[target] && IsBtlChr(app, user) != IsBtlChr(app, target);
    if (is_attacked_from_behind) sum += 100;
    if (app.btl_chr_flg2[user] & battler_flag2::action_series) sum += 100;
    if (app.btl_chr_flg3[target] & battler_flag3::double_damage) sum += 100;
    if (app.btl_chr_flg3[target] & battler_flag3::damage_reduced) {
        sum -= static_cast<int>(app.BtlDamDownValue[target]);
    }
    // The severe mark replaces the normal one. If both bits are set, the result is 30, not 45.
    if (status & ailment::severe_mark) {
        sum += 30;
    } else if (status & ailment::mark) {
        sum += 15;
    }
    return sum;
}

/// Returns the damage penalty for the rows of the attacker and the target: 0 in the front row, -15
/// in the middle row and -30 in the back row. It only applies to battlers on the party's side, and
/// not to an armed attacker in the last party slot, who shoots.
int distance_penalty(const HitContext& hit) {
    // The penalties are indexed directly by `battler_row`, so their order has to match the values
    // of `row`: front, middle, back.
    constexpr int kRowPenalties[] = {0, -15, -30}, kArcherSlot = 5, kUnarmed = -1;
    const GameLib& app = hit.app;
    const bool shoots =
        hit.user == kArcherSlot && GetCharaWeaponID(app, GetCharaID(app, hit.user)) != kUnarmed;
    int sum = 0;
    if (IsBtlChr(app, hit.user) && !shoots) sum += kRowPenalties[battler_row(app, hit.user)];
    // The target's row counts even if the attacker shoots. If a battler in the middle row hits an
    // ally in the back row, both penalties add up: -15 - 30 = -45.
    if (IsBtlChr(app, hit.target)) sum += kRowPenalties[battler_row(app, hit.target)];
    return sum;
}

}  // namespace

int BtlComboDamageUpGet(int hits, const SkillRow& skill) {
    constexpr int kHitsPerStep = 25, kMaxBonus = 250;
    // The first hit of a chain gets no bonus, because there is no earlier hit to build on.
    if (hits < 1) return 0;
    const int chain_length = hits + 1;  // including the hit that gets the bonus
    // The step rises every 25 hits, and long chains stay at the last entry of the table. After 49
    // hits, the chain length is 50 and the step 2, so the bonus is 50 * `hitDamageBonus[2]` / 100.
    const int step = std::min(chain_length / kHitsPerStep, GDAT::hitDamageBonus.size() - 1);
    int bonus = std::min(chain_length * GDAT::hitDamageBonus[step] / 100, kMaxBonus);
    // Applied after the limit of 250, so these skills can exceed it: 250 with a `param1` of 20
    // becomes 300.
    if (skill.effect1 == SkillCode::chain_damage) bonus += bonus * skill.param1 / 100;
    return bonus;
}

// Expects the number of a break skill. Callers have to check this, as the calculation below gives
// a number for any input.
int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill) {
    constexpr int kBonuses[] = {0, 10, 20, 30, 40, 50, 60, 70, 80, 100};  // by level
    constexpr int kTierSize = 2, kMaxLevel = std::size(kBonuses) - 1;
    const int character = GetCharaID(app, party_slot);
    // Slots without a character have no saved levels, and a negative number must not be used to
    // look them up.
    if (character < 0) return 0;
    // The remainder removes the character's share of the skill number, and the division groups the
    // skills in pairs. The offsets 0 and 1 belong to tier 0, the offsets 2 and 3 to tier 1, so
    // both skills of a pair share one level.
    const int tier = (skill - kFirstBreakSkill) % kBreakSkillsPerCharacter / kTierSize;
    const int level = get(app, saved::break_skill_level(tier, character));
    // The clamp keeps the index inside the table: levels below 0 count as 0, levels above 9 as 9.
    // The last step is larger than the others, from 80 to 100.
    return kBonuses[std::clamp(level, 0, kMaxLevel)];
}

int total_damage_bonus(const GameLib& app, const Hit& hit, Seed& seed) {
    const HitContext context(app, hit);
    // This is the only group that receives the seed. The same seed and the same battle state
    // therefore give the same sum.
    int sum = hit.is_energy ? energy_bonus(context, seed) : physical_bonus(context, seed);
    sum += IsBtlChr(app, hit.target) ? bonus_against_party(context)
                                     : bonus_against_enemy(context, hit.is_energy);
    sum += IsBtlChr(app, hit.user) ? party_attacker_bonus(context) : enemy_attacker_bonus(context);
    sum += situational_bonus(context) + formation_bonus(context) + state_bonus(context);
    const int chain_bonus = BtlComboDamageUpGet(app.skl_combo_num, context.skill);
    // `chain_damage` scales only the bonus from the chain, not the whole sum. A chain bonus of 40
    // with equipment worth 25 becomes 40 * 125 / 100 = 50.
    sum += chain_bonus * (100 + context.gear_bonus(GearEffect::chain_damage)) / 100;
    sum -= context.target_gear_bonus(GearEffect::damage_reduction);
    // Has to be in the second effect and only matters for targets on the party's side.
    const bool is_weaker_against_back =
        context.skill.effect2 == SkillCode::back_row_damage_penalty && IsBtlChr(app, hit.target);
    if (is_weaker_against_back && battler_row(app, hit.target) == row::back) sum -= 25;
    // Energy hits ignore the distance between the rows. The other row bonuses above apply to them
    // as well.
    return hit.is_energy ? sum : sum + distance_penalty(context);
}

// Call this only for hits that are actually dealt, and after `total_damage_bonus`. Otherwise
// `damage_at_hit_count` would be compared with a counter that is already 0.
void mark_used_bonuses(GameLib& app, const Hit& hit) {
    const HitContext context(app, hit);
    // The counter is reset whenever such a skill hits an enemy, whatever count it had reached.
    if (IsBtlEnemy(app, hit.target) && context.has_effect(SkillCode::damage_at_hit_count))
        app.SkillHitNum = 0;
    if (IsBtlChr(app, hit.user) && max_stats_bonus(context)) app.NextStatDeleteFlg[hit.user] = true;
    // Only records the use. The state and its value stay unchanged here, so `state_bonus` would
    // still add them if it were called again right afterwards.
    if (app.btl_chr_flg3[hit.user] & battler_flag3::next_damage_up)
        app.BtlNextDamUpFlg[hit.user] = true;
}

}  // namespace seirinki
