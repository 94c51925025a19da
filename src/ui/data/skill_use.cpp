/*
 * Carries out healing skills chosen in the menu. menuUseHealSkill checks the caster's points,
 * works out the amount, heals one slot or all of them, and takes the points last, once somebody
 * has been healed. Points come from EP or the break gauge; skill_points and heal_skill_cost make
 * that choice in the same way, so the check and the deduction agree. The slots that were healed
 * are left in menuChrHealFlg.
 */
#include "ui/data/skill_use.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "data/tables/skills.h"
#include "messages/party.h"
#include "party/gold_and_statistics.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A negative place in the formation becomes 0, so the result can be used as a slot.
int party_slot_of(const GameLib& app, CharacterId character) {
    return std::max<int>(0, hen_tairetu_idx_get(app, character));
}

int heal_amount(const GameLib& app, int skill, CharacterId character, int target) {
    const int mind =
        chr_para_get(app, character, StatValue::mind) + get(app, saved::gear_mind[character]);
    const int power =
        SkillPowerGet(app, party_slot_of(app, character), skill, skill_row(skill).power, target);
    // Power is a percentage of mind: mind 250 and power 120 give 250 * 120 / 100 = 300. The
    // product is taken in 64 bits so that it can't overflow before the division.
    return static_cast<int>(std::int64_t{mind} * power / 100);
}

/// Returns where the points for using a skill are stored: EP or, for break skills, the break gauge,
/// whose bars have 14 points each.
SavedValue skill_points(int skill, CharacterId character) {
    return IsBreakSkill(skill) ? saved::break_gauge[character] : saved::ep[character];
}
// The cost of a break skill counts bars, while the gauge counts points. At 14 points to a bar, a
// cost of 2 becomes 28.
int heal_skill_cost(GameLib& app, int skill, CharacterId character) {
    const int cost = skill_cost(app, party_slot_of(app, character), skill);
    return IsBreakSkill(skill) ? kBreakBarValue * cost : cost;
}

/// Heals a party member. Returns whether there was anything to heal.
bool heal_member(GameLib& app, int slot, int amount) {
    const int character = GetCharaID(app, slot);
    // An empty slot has no character, which lets the loop over the whole party pass through it.
    if (character < 0) return false;
    const int hp = get(app, saved::hp[character]),
              limit = chr_para_get(app, character, StatValue::max_hp);
    // Members without HP are not revived, and those at their maximum don't count as healed.
    if (hp <= 0 || hp >= limit) return false;
    set(app, saved::hp[character], std::min(hp + amount, limit));
    app.menuChrHealFlg[slot] = true;
    return true;
}

/// Heals the target of a skill, or the whole party. Returns whether there was anything to heal.
bool heal_targets_of_skill(GameLib& app, int skill, int target, int amount) {
    if (!ChkAllRangeSkill(skill)) return heal_member(app, target, amount);
    bool has_healed = false;
    // The operator |= evaluates its right side each time. With || the loop would stop healing
    // after the first success.
    for (int slot = 0; slot < kCharacters; ++slot) has_healed |= heal_member(app, slot, amount);
    return has_healed;
}

/// Returns why a skill has healed nobody. `amount` is what it could have healed.
std::string no_effect_text(const GameLib& app, int skill, int target, int amount) {
    // In a party of one, a skill for everybody is reported like a skill for one target, by name.
    const bool has_single_target = !ChkAllRangeSkill(skill) || player_num_get(app) == 1;
    if (has_single_target)
        return message::does_not_help(get_chr_name(app, GetCharaID(app, target)));
    return amount > 0 ? message::everybody_is_well : message::cannot_be_used;
}

}  // namespace

bool ChkHealSkill(int skill) {
    return skill < kPartySkills && skill_row(skill).type == skill_type::heal;
}
bool ChkAllRangeSkill(int skill) { return skill_row(skill).range != 0; }

const char* insufficient_points_text(int skill) {
    return IsBreakSkill(skill) ? message::too_little_sp : message::too_little_ep;
}

bool ChkHealSkillMP(GameLib& app, int skill, CharacterId character) {
    return get(app, skill_points(skill, character)) >= heal_skill_cost(app, skill, character);
}

std::string menuUseHealSkill(GameLib& app, int skill, CharacterId character, int target) {
    // Cleared before the first return, so a failed attempt leaves no marks from an earlier one.
    app.menuChrHealFlg = {};
    if (!ChkHealSkillMP(app, skill, character)) return insufficient_points_text(skill);
    const SkillRow row = skill_row(skill);
    const bool only_cures = row.effect1 == SkillCode::poison_paralysis_and_sleep_cure ||
                            row.effect2 == SkillCode::poison_paralysis_and_sleep_cure;
    const bool heals_hp = ChkHealSkill(skill) && !only_cures;
    // An amount of 0 skips the healing and leads to the message, so such a skill costs nothing
    // here.
    const int amount = heals_hp ? heal_amount(app, skill, character, target) : 0;
    const bool has_healed = amount > 0 && heal_targets_of_skill(app, skill, target, amount);
    if (!has_healed) return no_effect_text(app, skill, target, amount);
    Update_Counter(app, saved::skill_count, 1);
    // The cost is paid once, however many members were healed.
    const SavedValue points = skill_points(skill, character);
    set(app, points, get(app, points) - heal_skill_cost(app, skill, character));
    return "";
}

}  // namespace seirinki
