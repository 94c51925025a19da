/*
 * Works out how strong a skill is and how often it hits. In battle, damage starts from a base
 * value that is multiplied by the skill's power in percent. That power comes from the skill's row,
 * is replaced by the rule in `kPowerRules` that matches the first effect code, and then gains
 * bonuses from equipment and battle state in `SkillPowerGet`. Some rules roll random numbers, show
 * a message or count a use, so asking for the battle power is not a pure query. Hit counts share
 * one template whose callers decide how the random part is filled in: rolled, lowest or highest.
 */
#include "battle/actions/skill_power.h"

#include <algorithm>

#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Divides and drops the fraction, or returns 0 if the divisor is zero or negative, so table values
// and maximum HP can be passed unchecked. The 64-bit parameters leave room for a product such as
// power times HP before the division.
int quotient_or_zero(std::int64_t value, std::int64_t divisor) {
    return divisor > 0 ? static_cast<int>(value / divisor) : 0;
}

/// A use of the chosen skill, with helper functions for the rules that change its power.
struct PowerContext {
    // Not const, because some rules change battle state: they roll random numbers, request
    // messages or count uses.
    GameLib& app;
    int actor, target;
    SkillRow skill;

    int hp(int idx) const { return app.btl_chr_hp_write[idx]; }
    int max_hp(int idx) const { return app.btl_chr_hp_max[idx]; }
    int character() const { return GetCharaID(app, actor); }
    // Enemies come after the party's slots in the battler indices, but their element table starts
    // at 0, hence the subtraction. The enemy check must come first, or a party member would give a
    // wrong index.
    bool is_against(int element) const {
        return IsBtlEnemy(app, target) && app.btl_emy_zoku[target - app.btl_ply_max] == element;
    }
    // Adds `param1` as flat points, unlike `power_plus_percent`: power 120 with `param1` 30 gives
    // 150.
    int power_with_bonus_if(bool condition) const {
        return skill.power + (condition ? skill.param1 : 0);
    }
    // Raises the power by a share of itself: power 120 with 30 percent gives 156.
    int power_plus_percent(int percent) const { return skill.power + skill.power * percent / 100; }
};

// Returns 0 for a negative character ID, which must not be used as an index into the saved levels.
int character_level(const GameLib& app, CharacterId character) {
    return character < 0 ? 0 : get(app, saved::level_index[character]);
}

// One member below maximum HP is enough to fail, and a member with 0 HP counts as well.
bool party_has_full_hp(const GameLib& app) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp_write[idx] != app.btl_chr_hp_max[idx]) return false;
    }
    return true;
}

/// Returns the power of a skill that becomes stronger with each use, and counts this use. Stores
/// the bonus of the next use in `next_bonus`.
int power_with_counted_use(const PowerContext& use, int& count, Array<int, 15>& next_bonus) {
    // Uses the count from before this use, so the first use has no bonus. With power 100 and
    // `param1` 20, three uses in a row give 100, 120 and 140.
    const int power = use.skill.power + count * use.skill.param1;
    ++count;
    // Stored by actor even if `count` belongs to a target. It is computed after the increment, so
    // it already holds the bonus of the following use.
    next_bonus[use.actor] = count * use.skill.param1;
    return power;
}

int random_power(const PowerContext& use) {
    // `param2` is the chance in percent. If the roll fails, the power stays as it is and no
    // message appears.
    if (srnd(use.app) % 100 >= use.skill.param2) return use.skill.power;
    BtlMessageReq(use.app, message::stronger_blow, {}, 60);
    // `param3` is a percentage of the normal power, not an addition: power 80 with 150 gives 120.
    return use.skill.power * use.skill.param3 / 100;
}

/// Returns the power of a skill that becomes stronger with the total number of defeated enemies, up
/// to a limit.
int power_by_victories(const PowerContext& use) {
    // `param3` limits the number of defeated enemies that count, which also limits the power,
    // because each one is worth one percent.
    const int defeated_count = std::min(get(use.app, saved::enemies_defeated), use.skill.param3);
    // With power 200 and 50 defeated enemies, the result is 100. The minimum of 1 covers a count
    // of zero or a fraction that is rounded down to nothing.
    return std::max(1, quotient_or_zero(std::int64_t{use.skill.power} * defeated_count, 100));
}

/// The function that calculates the power of skills whose first effect has this code.
struct PowerRule {
    SkillCode code;
    // A plain function pointer, so the lambdas in the table can't capture anything and get all
    // their data from `use`.
    int (*power)(const PowerContext& use);
};
int power_by_lost_hp(const PowerContext& use) {
    const int max_hp = use.max_hp(use.actor);
    // The power grows in proportion to the missing HP, up to nearly double. With power 100 and 100
    // of 400 HP left, it is 100 + 100 * 300 / 400 = 175.
    return use.skill.power +
           quotient_or_zero(std::int64_t{use.skill.power} * (max_hp - use.hp(use.actor)), max_hp);
}
// Searched from the top by the first effect code only, and the first match wins. `param1` to
// `param3` have a different meaning in each rule, so check the rule before changing a skill's
// parameters.
constexpr PowerRule kPowerRules[] = {
    {SkillCode::power_by_hp,
     [](const PowerContext& use) {
         // Full power at full HP, and proportionally less below: power 200 at a quarter of the HP
         // gives 50.
         return quotient_or_zero(std::int64_t{use.skill.power} * use.hp(use.actor),
                                 use.max_hp(use.actor));
     }},
    {SkillCode::power_by_lost_hp, power_by_lost_hp},
    {SkillCode::power_by_lost_hp_2, power_by_lost_hp},
    {SkillCode::power_by_lost_hp_3, power_by_lost_hp},
    {SkillCode::power_at_1_hp,
     [](const PowerContext& use) {
         // `param3` is a factor here, not a percentage.
         return use.skill.power * (use.hp(use.actor) == 1 ? use.skill.param3 : 1);
     }},
    {SkillCode::random_power_bonus,
     [](const PowerContext& use) {
         // The bonus ranges from 0 to `param3`, both included. Raising a negative `param3` to 0
         // keeps the divisor of the remainder at 1 or more.
         return use.skill.power + srnd(use.app) % (std::max(0, use.skill.param3) + 1);
     }},
    {SkillCode::power_boost_chance, random_power},
    {SkillCode::power_by_enemies_defeated, power_by_victories},
    {SkillCode::power_against_single_target,
     [](const PowerContext& use) {
         // `param3` replaces the normal power instead of being added to it.
         return use.app.tag_set_idx_max == 1 ? use.skill.param3 : use.skill.power;
     }},
    {SkillCode::power_by_weapon_attack,
     [](const PowerContext& use) {
         // `param1` is the percentage of the weapon's attack that is added to the power.
         const int weapon = get_equ_wep_atk(use.app, use.character(), GearValue::piece);
         return use.skill.power + weapon * use.skill.param1 / 100;
     }},
    {SkillCode::power_per_enemy,
     [](const PowerContext& use) {
         // For the party, the number of enemies increases the damage bonus instead.
         const bool enemy = IsBtlEnemy(use.app, use.actor);
         return use.skill.power * (enemy ? BtlLivingCountGet(use.app, BattlerGroup::enemies) : 1);
     }},
    {SkillCode::capped_power_by_level,
     [](const PowerContext& use) {
         // The saved level is one lower than the level that counts here. `param3` limits only the
         // bonus, not the whole power: with `param1` 2, a saved level of 29 and `param3` 50, the
         // bonus is 50 instead of 60.
         const int level = character_level(use.app, use.character()) + 1;
         return use.skill.power + std::min(use.skill.param3, use.skill.param1 * level);
     }},
    {SkillCode::power_without_chain,
     [](const PowerContext& use) {
         return use.power_plus_percent(use.app.skl_combo_draw_num == 0 ? use.skill.param1 : 0);
     }},
    {SkillCode::power_at_1_gauge_point,
     [](const PowerContext& use) {
         return use.power_plus_percent(use.app.btl_keep_bp == 1 ? use.skill.param1 : 0);
     }},
    {SkillCode::power_against_wind_enemies,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.is_against(element::wind));
     }},
    {SkillCode::power_against_water_enemies,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.is_against(element::water));
     }},
    {SkillCode::power_against_earth_enemies,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.is_against(element::earth));
     }},
    {SkillCode::power_from_front_row,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(battler_row(use.app, use.actor) == row::front);
     }},
    {SkillCode::power_against_ailing_targets,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_chr_stat[use.target] &
                                        ailment::common_ailments);
     }},
    {SkillCode::power_at_max_agl_buff,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(stat_change(use.app, use.actor, stat_id::agl) ==
                                        kMaxStatChange);
     }},
    {SkillCode::power_at_max_atk_buff,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(stat_change(use.app, use.actor, stat_id::atk) ==
                                        kMaxStatChange);
     }},
    {SkillCode::power_at_full_hp,
     [](const PowerContext& use) {
         // This value of `param3` makes the condition apply to the whole party instead of the
         // actor alone.
         constexpr int kForWholeParty = 100;
         const bool has_full_hp = use.skill.param3 == kForWholeParty
                                      ? party_has_full_hp(use.app)
                                      : use.hp(use.actor) == use.max_hp(use.actor);
         return use.power_with_bonus_if(has_full_hp);
     }},
    {SkillCode::power_by_uses,
     [](const PowerContext& use) {
         // `param1` is the number of uses needed for one point: 250 uses with `param1` 100 add 2.
         // If it is 0, there is no bonus.
         const int uses = SkillUseCountGetChr(use.app, use.character(), use.app.selectSkillIdx);
         return use.skill.power + quotient_or_zero(uses, use.skill.param1);
     }},
    {SkillCode::power_against_slowed_targets,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_chr_stat[use.target] & ailment::slow_skills);
     }},
    {SkillCode::power_by_hits_on_target,
     [](const PowerContext& use) {
         // Counts per target, so the bonus builds up separately on each battler that is hit.
         return power_with_counted_use(use, use.app.btl_skill_hit_cnt_tbl[use.target],
                                       use.app.btl_skill_hit_powup);
     }},
    {SkillCode::power_per_target_debuff,
     [](const PowerContext& use) {
         return use.skill.power +
                GetStatusDownAllNum(use.app, use.target, CountedChanges::ranks) * use.skill.param1;
     }},
    {SkillCode::power_per_element_used,
     [](const PowerContext& use) {
         // Battlers outside the party's slots count as having used no elements, and the table
         // isn't read for them.
         const int elements = use.actor < kPartyBattlers ? use.app.chrUseZokuNum[use.actor] : 0;
         return use.skill.power + use.skill.param1 * elements;
     }},
    {SkillCode::power_by_uses_in_battle,
     [](const PowerContext& use) {
         // Counts per actor, so the bonus keeps growing even if the target changes.
         return power_with_counted_use(use, use.app.btl_skill_use_cnt_tbl[use.actor],
                                       use.app.btl_skill_use_powup);
     }},
    {SkillCode::power_at_full_ep,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_keep_sp == use.app.btl_chr_sp_max[use.actor]);
     }},
    {SkillCode::power_against_back_row,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_chr_pos[use.target] == row::back);
     }},
    {SkillCode::power_against_front_row,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_chr_pos[use.target] == row::front);
     }},
    {SkillCode::power_against_flinched_targets,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(use.app.btl_chr_flg3[use.target] & battler_flag3::flinched);
     }},
    {SkillCode::power_against_aggressors,
     [](const PowerContext& use) {
         return use.power_with_bonus_if(plans_to_target(use.app, use.target, use.actor));
     }},
    {SkillCode::power_against_bosses,
     [](const PowerContext& use) { return use.power_with_bonus_if(!use.app.normalBtlMode); }},
    {SkillCode::power_by_saved_counter,
     [](const PowerContext& use) {
         return use.skill.power + use.skill.param1 * get(use.app, saved::power_counter);
     }},
};

/// Returns the equipment bonus for energy skills and for skills with an element. If a skill has
/// several elements, only the first of fire, water and earth counts.
int element_bonus(const GameLib& app, int idx, int skill) {
    const int skill_elements = skill_row(skill).elements;
    // Skill numbers below `kFirstBreakSkill` are treated as energy skills. This bonus is added to
    // the one for the element, so 10 and 15 percent become a single 25 percent.
    int bonus =
        skill < kFirstBreakSkill ? soubi_kouka_chk(app, idx, GearEffect::energy_skill_power) : 0;
    if (skill_elements & elements::fire) {
        bonus += soubi_kouka_chk(app, idx, GearEffect::fire_skill_power);
    } else if (skill_elements & elements::water) {
        bonus += soubi_kouka_chk(app, idx, GearEffect::water_skill_power);
    } else if (skill_elements & elements::earth) {
        bonus += soubi_kouka_chk(app, idx, GearEffect::earth_skill_power);
    }
    return bonus;
}

/// Returns the number of hits of a skill. `extra_hits(n)` returns the number of additional hits,
/// from 0 to n.
template <class ExtraHits>
int hit_count(const GameLib& app, int skill, int idx, ExtraHits extra_hits) {
    // The result depends on the current state of the battle, such as stored energy or the first
    // target's HP, so it can change between calls.
    const SkillRow row = skill_row(skill);
    int hits = row.hits;
    if (IsBtlAtkNumRandomSkill(skill) || row.effect1 == SkillCode::hit_count_by_level) {
        // `param3` is the largest number of additional hits. A negative value becomes 0, because
        // `extra_hits` may divide by n + 1.
        hits += extra_hits(std::max(0, row.param3));
        if (row.effect1 == SkillCode::hit_count_by_level) {
            // Only skills that scale with the level are capped by `param2`. With 2 hits, 1 extra
            // hit, a saved level of 9 and a cap of 6, the sum 2 + 1 + 4 is reduced to 6.
            hits = std::min(hits + character_level(app, GetCharaID(app, idx)) / 2, row.param2);
        }
    } else if (IsSkillFlgSame(skill, SkillCode::hit_count_by_stored_energy)) {
        // The stored energy replaces the hit count of the row, up to `param3`.
        hits = std::min<int>(row.param3, app.btl_ply_enazi[idx]);
    } else if (IsSkillFlgSame(skill, SkillCode::extra_hits_on_healthy_target)) {
        // Only the first chosen target decides, even if the skill has several. `is_battler` must
        // accept the entry before it is used as an index.
        const int first_target = app.btl_tag_set_tbl[0];
        const bool is_healthy =
            is_battler(first_target) &&
            app.btl_chr_hp[first_target] >= BtlHpCalc(app.btl_chr_hp_max[first_target], row.param1);
        if (is_healthy) hits = row.param3;
    }
    // A skill hits at least once, even with no stored energy or a row that has 0 hits.
    return std::max(1, hits);
}

}  // namespace

// Adds the bonuses that don't depend on `kPowerRules`. `power` is the value to start from, so
// callers can pass either the plain power of the row or the result of a rule.
int SkillPowerGet(const GameLib& app, int idx, int skill, int power, int target) {
    constexpr int kMaxSimpleRank = 19;
    // In battle, the power is returned unchanged unless it is a party member's turn. Outside
    // battle, the turn doesn't matter and equipment still counts.
    const bool is_enemy_action = app.battle_flg && !IsBtlChrActionTurn(app);
    if (is_enemy_action) return power;
    if (IsNonDamageTypeSkill(skill)) return 0;
    const SkillRow row = skill_row(skill);
    // Applied before the flat bonuses below, so the percentage doesn't increase them too.
    power += power * element_bonus(app, idx, skill) / 100;
    // The two bonuses below are for the whole skill, so each hit gets its share of them.
    const bool is_simple_skill =
        (skill < kFirstCompoundSkill || IsBreakSkill(skill)) && row.learn_rank <= kMaxSimpleRank;
    if (is_simple_skill) {
        // A bonus of 12 on a skill with 3 hits adds 4 to each hit. The fraction is lost, so a
        // bonus smaller than the number of hits adds nothing.
        power +=
            quotient_or_zero(soubi_kouka_chk(app, idx, GearEffect::low_rank_skill_power), row.hits);
    }
    // The equipment value is a divisor: the number of uses for one point of power. Zero means that
    // there is no such effect. With 100 uses per point, 950 uses give 9 points, or 3 for each of 3
    // hits.
    if (const int uses_per_point = soubi_kouka_chk(app, idx, GearEffect::power_by_uses)) {
        const int uses = SkillUseCountGetChr(app, GetCharaID(app, idx), skill);
        power += quotient_or_zero(quotient_or_zero(uses, uses_per_point), row.hits);
    }
    // Everything below reads battle state, including the target's row, so it must stay behind this
    // check.
    if (!app.battle_flg) return power;
    if (IsSkillFlgSame(skill, SkillCode::power_per_companion))
        power += row.param1 * BtlPlyHitogataCountGet(app);
    if (IsSkillFlgSame(skill, SkillCode::power_per_buff))
        power += row.param1 * GetStatusUpAllNum(app, idx, CountedChanges::ranks);
    const int target_row = battler_row(app, target);
    const bool is_stronger_in_row =
        (IsSkillFlgSame(skill, SkillCode::power_for_back_row_members) && target_row == row::back) ||
        (IsSkillFlgSame(skill, SkillCode::power_for_front_row_members) && target_row == row::front);
    if (is_stronger_in_row) power += row.param1;
    return power;
}

// Call once for each hit to be dealt, not for previews: a rule may count the use, roll or show a
// message. The rule has to run first, because `SkillPowerGet` adds its bonuses to the rule's
// result.
int BtlSkillIryokuGet(GameLib& app, int actor, int target) {
    const PowerContext use{app, actor, target, skill_row(app.selectSkillIdx)};
    int power = use.skill.power;
    for (const PowerRule& rule : kPowerRules) {
        if (rule.code != use.skill.effect1) continue;
        power = rule.power(use);
        break;
    }
    return SkillPowerGet(app, actor, app.selectSkillIdx, power, target);
}

std::int64_t BtlSkillDamageGet(GameLib& app, int target) {
    // The caller must set `attack_hit_flg` before the call, or the damage is 0.
    if (!app.attack_hit_flg) return 0;
    const int skill = app.selectSkillIdx, actor = acting_battler(app);
    if (!IsDamageTypeSkill(skill) || IsKoteiDamageSkl(app, skill, target)) {
        // These skills return the base damage as it is. Their power is never calculated, so no use
        // is counted either.
        return BtlBaceDamageGet(app, actor, target, AttackKind::energy);
    }
    const AttackKind kind =
        app.btl_com_dat == command::energy_skill ? AttackKind::energy : AttackKind::physical;
    const std::int64_t base = BtlBaceDamageGet(app, actor, target, kind);
    // Calculated before the early return below, so a use still counts if the power turns out not
    // to matter.
    const int power = BtlSkillIryokuGet(app, actor, target);
    // The effect code alone isn't enough. Without `hinshi_hit_flg`, the skill deals normal damage
    // scaled by its power.
    const bool leaves_one_hp =
        skill_row(skill).effect1 == SkillCode::hp_reduction_to_1_chance && app.hinshi_hit_flg;
    // 0 and 1, the usual damage to metal bodies, don't depend on the power either.
    if (leaves_one_hp || base < 2) return base;
    // Power is a percentage: base damage 240 with power 150 gives 360. A hit that gets this far
    // deals at least 1 damage, even if the power is 0.
    return std::clamp<std::int64_t>(base * power / 100, 1, kMaxDamage);
}

// Rolls again on each call, so keep the result if the same number is needed twice.
int SklKougekiKaisuuGet(GameLib& app, int skill, int idx) {
    return hit_count(app, skill, idx, [&](int max) { return srnd(app) % (max + 1); });
}

// Makes no roll, so it is suitable for showing the range together with `max_hits`. Bonuses that
// aren't random, such as the one from the level, are still included.
int min_hits(const GameLib& app, int skill, int idx) {
    return hit_count(app, skill, idx, [](int) { return 0; });
}

// The cap for skills that scale with the level applies here too, so the maximum can equal the
// minimum.
int max_hits(const GameLib& app, int skill, int idx) {
    return hit_count(app, skill, idx, [](int max) { return max; });
}

}  // namespace seirinki
