/*
 * Answers questions about skills and items by reading their table rows and combining them with
 * equipment and battle state, which it never changes. Turn delays come from `party_skill_delay`,
 * shared by the real delay and the one shown in lists; only the real one adds the bonuses of the
 * current action. Target checks run from general exclusions to the rules for living and defeated
 * battlers. For the item command, the checks look up whatever is under the bag's cursor, so the
 * cursor must still be on the item in use.
 */
#include "battle/actions/skill_properties.h"

#include <algorithm>
#include <utility>

#include "battle/action.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_items.h"
#include "data/tables/elements.h"
#include "data/tables/items.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kSkillsPerElement = 17;  // there are six elements with 17 skills each

/// Whether the action would prepare a revival, but this battler already has one that is at least as
/// good.
bool has_better_revival(const GameLib& app, const Action& action, int idx) {
    // The stored revival value counts only while this flag is set.
    if (!(app.btl_chr_flg[idx] & battler_flag::will_revive_partly)) return false;
    if (action.command != command::item) {
        const SkillRow skill = skill_row(action.skill);
        // An equal value also blocks the action: with 50 prepared, a skill with `param1` 50 is
        // rejected, but one with 80 replaces it.
        return skill.effect1 == SkillCode::auto_revival &&
               app.btl_chr_rerays_value[idx] >= skill.param1;
    }
    const BattleItem item = GDAT::btlItemDataTbl[selected_item(app)];
    // `amount` is read as an effect code only if the item gives a state. The strength is then in
    // `amount2`, not in `param1` as for skills.
    return (item.effects & battle_item_effect::gives_state) &&
           SkillCode{item.amount} == SkillCode::auto_revival &&
           app.btl_chr_rerays_value[idx] >= item.amount2;
}

/// How much a party member's skill delays the next turn. `base` is the skill's part; `modifier` is
/// the part from equipment, which is negative if the delay is reduced.
struct SkillDelay {
    // The parts stay separate because some bonuses set `base` to 0 and must leave `modifier`
    // intact.
    int base, modifier;
};
SkillDelay party_skill_delay(const GameLib& app, int idx, int skill_id) {
    const SkillRow skill = skill_row(skill_id);
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int base = skill.wait, modifier = 0;
    const bool slow = app.battle_flg && app.btl_chr_stat[idx] & ailment::slow_skills;
    // A negative base isn't doubled, since that would turn the ailment into an advantage.
    if (slow && base > 0) base *= 2;
    if (BtlSkillModeGet(skill_id) == command::physical_skill) {
        modifier = -gear_bonus(GearEffect::physical_skill_delay_reduction);
    } else {
        // The percentage applies after the doubling and rounds the reduction down: base 25 with 15
        // percent loses 3 and becomes 22. A base below 1 is skipped, because the formula would
        // pull a negative one back towards 0.
        if (base >= 1)
            base -= base * gear_bonus(GearEffect::relative_energy_skill_delay_reduction) / 100;
        // This is a flat amount, so unlike the percentage above it can push the total below 0.
        modifier = -gear_bonus(GearEffect::energy_skill_delay_reduction);
    }
    modifier -= gear_bonus(GearEffect::skill_delay_reduction);
    const bool is_delay_removed_by_gear =
        ((skill.elements & elements::water) && gear_bonus(GearEffect::no_water_skill_delay)) ||
        ((skill.elements & elements::dark) && gear_bonus(GearEffect::no_dark_skill_delay)) ||
        (IsBreakSkill(skill_id) && gear_bonus(GearEffect::no_break_skill_delay));
    // This comes last so that it also overrides the doubling. Flat reductions survive: with a
    // modifier of -10, the total is -10 and not 0.
    if (app.RanHandouZeroFlg || is_delay_removed_by_gear) base = 0;
    return {base, modifier};
}

/// Reduces the delay of a battler on the party's side if the current action has set a bonus. So
/// far, skills only set `PetShoukanChk`.
void apply_delay_bonuses(const GameLib& app, const SkillRow& skill, SkillDelay& delay) {
    // The checks are independent and add up: with `MaeAtkChk` and `EmySizeChk` both set, the
    // modifier drops by 45.
    if (app.PetShoukanChk) delay.base = 0;
    if (app.MaeAtkChk) delay.modifier -= 25;
    if (app.TwoRankFlg) delay.modifier -= skill.param1;
    if (app.EmySizeChk) delay.modifier -= 20;
}

}  // namespace

bool IsSkillFlgSame(int skill, SkillCode effect) {
    const SkillRow row = skill_row(skill);
    return row.effect1 == effect || row.effect2 == effect;
}

int skill_effect_value(int skill, SkillCode effect) {
    const SkillRow row = skill_row(skill);
    // If neither effect matches, the result is still `param1`, so callers need to know that the
    // skill has the effect. If both match, `param2` wins.
    return row.effect2 == effect ? row.param2 : row.param1;
}

// Relies on the order of the `skill_type` constants: everything up to `combined` counts as damage.
bool IsDamageTypeSkill(int skill) { return skill_row(skill).type <= skill_type::combined; }

bool IsNonDamageTypeSkill(int skill) {
    using namespace skill_type;
    const int type = skill_row(skill).type;
    return type == weaken_strike || type == weaken || type == strengthen || type == special;
}

bool IsBtlSkillMultiAttackType(int skill) {
    const int type = skill_row(skill).type;
    // Also depends on the order of the constants. A type added between these two becomes a
    // multi-hit type.
    return type >= skill_type::multi_damage && type <= skill_type::multi_strike_area;
}

bool IsBtlRandomSkill(int skill) {
    const int type = skill_row(skill).type;
    return type == skill_type::multi_damage || type == skill_type::multi_strike_area;
}

bool IsBtlAtkNumRandomSkill(int skill) {
    // This depends on an effect code and not on the type, so it is independent of the two checks
    // above.
    return IsSkillFlgSame(skill, SkillCode::random_hit_count);
}

bool IsBreakSkill(int skill) { return skill >= kFirstBreakSkill && skill < kPartySkills; }

bool IsFirstEnaziSkillChk(int skill) {
    // With 17 skills per element, ids 0, 17 and 34 qualify, but 35 doesn't. The lower bound is
    // needed because -17 % 17 is 0 as well.
    return skill >= 0 && skill < kFirstCompoundSkill && skill % kSkillsPerElement == 0;
}

bool IsKoteiDamageSkl(const GameLib& app, int skill, int target) {
    switch (skill_row(skill).effect1) {
        case SkillCode::crushing_damage:
        case SkillCode::fixed_damage:
        case SkillCode::joint_attack:
        case SkillCode::party_hp_damage:
            return true;
        case SkillCode::current_hp_percent_damage:
        case SkillCode::max_hp_percent_damage:
        case SkillCode::random_hp_percent_damage:
            // Damage by percentage of HP counts as fixed against the party's side in any battle,
            // but against enemies only in normal battles.
            return app.normalBtlMode || IsBtlChr(app, target);
        default:
            return false;
    }
}

bool IsLockSkill(const GameLib& app, int skill) {
    // Uses the range for the acting battler, so equipment that widens a skill can change the
    // answer.
    return GDAT::lockSkillTypeTbl.contains(GetSkillTargetType(app, skill, acting_battler(app)));
}

bool IsHatudouEffectWait(const GameLib& app, int skill) {
    // This table has priority: a skill listed in both tables waits.
    if (GDAT::waitSkillTbl.contains(skill)) return true;
    const bool waits_by_default = IsSkillTypeMagic(skill) || IsBtlEmyActionTurn(app);
    return waits_by_default && !GDAT::nonWaitSkillTbl.contains(skill);
}

bool IsBtlSkillRepeatOk(int skill) {
    if (IsSupportTypeSkill(skill)) return false;
    const SkillRow row = skill_row(skill);
    // Either effect is enough to rule out repetition.
    return !GDAT::non_rep_skl_tbl.contains(static_cast<int>(row.effect1)) &&
           !GDAT::non_rep_skl_tbl.contains(static_cast<int>(row.effect2));
}

bool IsSupportTypeSkill(int skill) {
    const int type = skill_row(skill).type;
    return type >= skill_type::heal && type <= skill_type::special;
}

bool IsNonMeSkill(int skill) {
    constexpr int kExcludesUser = -6;
    // The marker shares `param2` with ordinary values, so no skill can use -6 there as a plain
    // number.
    return skill_row(skill).param2 == kExcludesUser;
}

int BtlSkillModeGet(int skill) {
    // The order of the checks decides conflicts: the two tables come first, then the id, then
    // markers in the row, and the type only at the end. A skill in both tables is physical.
    if (GDAT::bskillTypeTbl.contains(skill)) return command::physical_skill;
    if (GDAT::mskillTypeTbl.contains(skill) || skill < kFirstBreakSkill)
        return command::energy_skill;
    const SkillRow row = skill_row(skill);
    constexpr int kEnergyParam1 = 61, kEnergyParam2 = -9;
    const bool is_marked_as_energy = row.effect2 == SkillCode::energy_skill_type ||
                                     row.param1 == kEnergyParam1 || row.param2 == kEnergyParam2;
    if (is_marked_as_energy) return command::energy_skill;
    switch (row.type) {
        case skill_type::multi_strike:
        case skill_type::multi_strike_area:
        case skill_type::strike:
        case skill_type::combined:
        case skill_type::weaken_strike:
        case skill_type::heal_strike:
        case skill_type::special:
            return command::physical_skill;
        case skill_type::passive:
            // Passive skills count as energy skills unless their second effect says otherwise.
            return row.effect2 == SkillCode::physical_skill_type ? command::physical_skill
                                                                 : command::energy_skill;
        default:
            return command::energy_skill;
    }
}

bool IsSkillTypeMagic(int skill) { return BtlSkillModeGet(skill) == command::energy_skill; }

int GetSkillTargetType(const GameLib& app, int skill, int idx) {
    // Only the party's side gets the wider range; for other battlers the table's value stands.
    if (IsFirstEnaziSkillChk(skill) && IsBtlChr(app, idx) &&
        soubi_kouka_chk(app, idx, GearEffect::multi_target_first_energy_skills)) {
        return range_code::side;
    }
    return skill_row(skill).range;
}

int SkillHandouGet(const GameLib& app, int idx, int skill_id) {
    const SkillRow skill = skill_row(skill_id);
    // This default remains for battlers in a battle for whom `IsBtlPlayer` is false: equipment and
    // the slowing ailment don't affect their delay.
    SkillDelay delay{skill.wait, 0};
    if (!app.battle_flg || IsBtlPlayer(app, idx)) delay = party_skill_delay(app, idx, skill_id);
    if (app.battle_flg && IsBtlChr(app, idx)) apply_delay_bonuses(app, skill, delay);
    if (app.battle_flg && app.BtlWaitDownSkillUseFlg) {
        // The reduction grows with the count up to a cap. With `param1` 10 and `param3` 25, a
        // count of 2 takes off 20, and 3 or more take off 25.
        delay.modifier -= std::min(app.BtlWaitDownSkillUseCount[idx] * skill.param1, skill.param3);
    }
    // The sum isn't limited, so callers can get a negative delay.
    return delay.base + delay.modifier;
}

int displayed_turn_delay(const GameLib& app, int party_slot, int skill) {
    // The slowing ailment and `RanHandouZeroFlg` still count here, because `party_skill_delay`
    // checks them itself.
    const SkillDelay delay = party_skill_delay(app, party_slot, skill);
    return delay.base + delay.modifier;
}

int BtlNormalAttackRangeGet(const GameLib& app, int idx) {
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    const bool hits_column = gear_bonus(GearEffect::column_attack),
               hits_row = gear_bonus(GearEffect::row_attack);
    // Column and row together cover the whole side, not just a cross.
    if (app.nor_atk_all_flg || gear_bonus(GearEffect::all_enemy_attack) ||
        (hits_column && hits_row))
        return range_code::side;
    if (hits_column) return range_code::column;
    if (hits_row) return range_code::row;
    // Block has the lowest priority: with column and block equipment, the attack hits a column.
    return gear_bonus(GearEffect::block_attack) ? range_code::block : range_code::single;
}

int selected_item(const GameLib& app) {
    const int index = app.itemIdx;
    // `std::ssize` is signed, so the comparison with an `int` is sound. An empty list gives -1 for
    // every cursor position.
    return index >= 0 && index < std::ssize(app.have_item_list) ? app.have_item_list[index] : -1;
}

int BtlGetItemTarget(const GameLib& app, int idx, int item) {
    const int range = GDAT::btlItemDataTbl[item].range;
    // Only single-target items are widened. An item that covers a row keeps its row.
    const bool reaches_side =
        range == range_code::single && soubi_kouka_chk(app, idx, GearEffect::multi_target_items);
    return reaches_side ? range_code::side : range;
}

bool IsBtlAtkItem(int item) {
    using namespace battle_item_effect;
    return GDAT::btlItemDataTbl[item].effects & (attacks | attacks_repeatedly);
}

bool uses_attack_item(const GameLib& app) {
    return app.btl_com_dat == command::item && IsBtlAtkItem(selected_item(app));
}

int cured_ailments(const SkillRow& skill) {
    constexpr int kPoison = 1, kParalysis = 2;
    if (skill.param1 == kPoison) return ailment::any_poison;
    // Other values give an empty mask.
    return skill.param1 == kParalysis ? ailment::paralysis : 0;
}

bool IsRevivalUseOk(const GameLib& app, const Action& action) {
    // For a skill, only the first effect counts, and the bag isn't looked at.
    if (action.uses_skill()) return skill_row(action.skill).effect1 == SkillCode::revival;
    return action.command == command::item &&
           GDAT::item_dat_tbl[selected_item(app)].effect == item_effect::revives;
}

bool IsBtlTargetSetOk(const GameLib& app, const Action& action, int idx) {
    if (is_isolated(app, idx)) return false;
    if (action.uses_skill() && IsNonMeSkill(action.skill) && idx == action.actor) return false;
    const SkillRow skill = skill_row(action.skill);
    // `is_summoned` alone decides here, so the rules below for living and defeated targets don't
    // apply.
    if (skill.effect1 == SkillCode::companion_copy) return is_summoned(app, idx);
    // Must come before the next check, which would accept any living target.
    if (has_better_revival(app, action, idx)) return false;
    const bool alive = IsBtlAliveChr(app, idx), revives = IsRevivalUseOk(app, action);
    if (alive && !revives) return true;
    // Defeated battlers that are neither party members nor enemies can't be brought back by a
    // plain revival.
    const bool can_be_revived = IsBtlPlayer(app, idx) || IsBtlEnemy(app, idx);
    if (!alive && revives && can_be_revived) return true;
    // The following effects work on living and on defeated battlers.
    if (skill.effect1 == SkillCode::full_restoration) return true;
    if (action.command == command::item &&
        GDAT::item_dat_tbl[selected_item(app)].effect == item_effect::refreshes)
        return IsBtlPlayer(app, idx);
    // A plain `revival` aimed at a living battler ends up here and is rejected.
    return skill.effect1 == SkillCode::revival_or_cure ||
           skill.effect2 == SkillCode::revival_or_heal;
}

}  // namespace seirinki
