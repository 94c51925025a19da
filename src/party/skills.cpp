/*
 * Tells which skills a character has and can use now, what a skill costs, and which level its use
 * count gives. Learned flags and use counts are in the save, while costs in battle also depend on
 * the battler's state in `GameLib`. The range of a skill's id decides its rules: element skills
 * need a rank, break skills are paid in bars, and ids from `kPartySkills` up have no use count.
 * `skill_cost` changes nothing and can be asked repeatedly, but `GetSkillShouhi` also uses up a
 * free action, so it must be called once per action.
 */
#include "party/skills.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "data/tables/difficulty.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "data/texts/skills.h"
#include "messages/party.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Has to stay one below `kFirstCompoundSkill`, because `IsSkillMasterZoku` rejects higher ids and
// `meets_skill_requirements` sends it all ids below that.
constexpr int kLastElementSkill = 101;
// Level 99 is reached after 98 * 5 = 490 uses, but the count goes on to 9,999.
constexpr int kMaxSkillUses = 9'999, kUsesPerLevel = 5, kMaxSkillLevel = 99;
constexpr int kBreakSkillTab = 7;

SavedValue saved_use_count(CharacterId character, int skill) {
    // Ids outside the party's skills give an empty value, which `UseSkillCountAdd` checks for
    // before it writes.
    if (skill < 0 || skill >= kPartySkills) return {};
    return skill < kFirstBreakSkill ? saved::skill_uses(character, skill)
                                    : saved::break_skill_uses[skill - kFirstBreakSkill];
}

/// Returns the row for a tab in `skl_start_tbl` and `skl_max_tbl`.
int tab_row(CharacterId character, int tab) {
    // The rows from 7 on belong to one character each: tab 7 of character 2 is row 9. Other tabs
    // are the same for all characters.
    return tab == kBreakSkillTab ? kBreakSkillTab + character : tab;
}

/// Whether the battler in this slot can use a skill for free this time.
bool is_free_skill(const GameLib& app, PartySlot slot, const SkillRow& row) {
    // The battle flags and the slot's meaning as a battler number only count in battle, so nothing
    // is free outside it.
    if (!app.battle_flg) return false;
    const bool is_enemy = slot >= app.btl_ply_max;
    // `end_free_action` clears the first two of these flags, but not `RanHandouZeroFlg`.
    const bool is_free_action =
        app.first_turn_shadow_flg || app.natk_skill_tuigeki_flg || app.RanHandouZeroFlg;
    if (is_enemy || is_free_action) return true;
    // Raising all stats is free while the battler's critical rate is raised.
    return row.effect1 == SkillCode::all_stats_buff &&
           app.btl_chr_flg2[slot] & battler_flag2::critical_up;
}

}  // namespace

bool IsSkillMaster(const GameLib& app, CharacterId character, int skill) {
    return get(app, saved::learned_skills(character, skill)) != 0;
}

std::vector<int> learned_active_skills(const GameLib& app, CharacterId character, int first,
                                       int count) {
    std::vector<int> learned;
    for (int skill = first; skill < first + count; ++skill) {
        if (IsSkillMaster(app, character, skill) && !IsPassiveSkill(skill))
            learned.push_back(skill);
    }
    return learned;
}

std::vector<int> GetHaveSkillList(const GameLib& app, CharacterId character, int tab,
                                  bool only_usable) {
    std::vector<int> skills(static_cast<std::size_t>(GetCharaSkillListLength(character, tab)));
    // The skills of a tab have consecutive ids, so a start of 102 and a length of 3 give 102, 103
    // and 104.
    std::iota(skills.begin(), skills.end(), GetCharaSkillListStart(character, tab));
    if (only_usable) {
        std::erase_if(skills, [&](int skill) {
            return !meets_skill_requirements(app, character, skill) || IsPassiveSkill(skill);
        });
    }
    return skills;
}

void SetCharaSkill(GameLib& app, CharacterId character, int skill, bool learned) {
    set(app, saved::learned_skills(character, skill), learned);
}

int PassiveParamGet2(const GameLib& app, int party_slot, int skill) {
    // With `btl_ply_max` 4 and `btl_ply_kara_num` 1, slots 0 to 2 count as present and slot 3
    // gives 0. Outside battle this limit doesn't apply.
    const int battling_members = app.btl_ply_max - app.btl_ply_kara_num;
    const bool is_present = !app.battle_flg || party_slot < battling_members;
    if (!is_present || !IsSkillMaster(app, GetCharaID(app, party_slot), skill)) return 0;
    return GDAT::skill_data_tbl[skill].param1;
}

bool GetPartySkillFlag(const GameLib& app, int skill) {
    for (int i = 0; i < saved::party_slots.count; ++i)
        if (IsSkillMaster(app, GetCharaID(app, i), skill)) return true;
    return false;
}

bool IsSkillMasterZoku(const GameLib& app, CharacterId character, int skill) {
    if (skill > kLastElementSkill || !IsSkillMaster(app, character, skill)) return false;
    const SkillRow row = GDAT::skill_data_tbl[skill];
    const int element = GetZokuIdx(row.elements);
    // Must come before the calls below, which take the element as an index.
    if (element < 0) return false;
    if (!IsChrUseZokusei(app, character, element) && !IsChrUseZokuseiSub(app, character, element))
        return false;
    // Characters' ranks count from 0, `learn_rank` counts from 1.
    const int rank = GetCharaSkillLv(app, character, element) + 1;
    // The limit can block a learned skill: a stored rank of 2 counts as 3, but a limit of 2 lowers
    // it again, so a skill with `learn_rank` 3 can't be used.
    return std::min(rank, GetChrUseZokuseiLimit(app, character, element)) >= row.learn_rank;
}

// Compound and break skills have no rank condition, so having learned them is enough.
bool meets_skill_requirements(const GameLib& app, CharacterId character, int skill) {
    return skill < kFirstCompoundSkill ? IsSkillMasterZoku(app, character, skill)
                                       : IsSkillMaster(app, character, skill);
}

bool IsPassiveSkill(int skill) { return GDAT::skill_data_tbl[skill].type == skill_type::passive; }

bool IsPassiveStatusSkill(int skill) {
    return IsPassiveSkill(skill) && GDAT::skill_data_tbl[skill].param3 != 0;
}

int GetCharaSkillListStart(CharacterId character, int tab) {
    return GDAT::skl_start_tbl[tab_row(character, tab)];
}
int GetCharaSkillListLength(CharacterId character, int tab) {
    return GDAT::skl_max_tbl[tab_row(character, tab)];
}

namespace {

// Covers both element and compound skills.
bool is_energy_skill(int skill) { return skill < kFirstBreakSkill; }

/// Returns the random cost of an energy skill for a confused party member, which changes every
/// turn. Returns 0 if the member isn't confused.
int confused_skill_cost(const GameLib& app, PartySlot slot, int skill) {
    // `btl_chr_stat` is only read once `battle_flg` is known to be set.
    const bool confused =
        app.battle_flg && is_energy_skill(skill) && app.btl_chr_stat[slot] & ailment::confusion;
    return confused ? app.konranMpData[skill] : 0;
}

/// Whether the battler wears equipment that makes skills cheaper at low HP, and has so few HP.
bool has_low_hp_reduction(const GameLib& app, PartySlot slot) {
    const int hp_percent = soubi_kouka_chk(app, slot, GearEffect::skill_cost_reduction_at_low_hp);
    // With an effect of 25 and 1,000 maximum HP, the reduction starts at 250 HP. The product is
    // calculated in 64 bits so that it can't overflow with very high maximum HP.
    return app.battle_flg && hp_percent != 0 &&
           app.btl_chr_hp_write[slot] <= std::int64_t{app.btl_chr_hp_max[slot]} * hp_percent / 100;
}

/// Returns by how many percent equipment and formations change the cost of a skill.
int cost_change_percent(const GameLib& app, PartySlot slot, int skill) {
    constexpr int kLowHpReduction = 50, kEcologyReduction = 50, kNightmareIncrease = 20;
    // The order must match the element bits of `SkillRow`, because the loop below uses the bit
    // number as the index.
    constexpr GearEffect kElementReductions[kElements] = {
        GearEffect::fire_skill_cost_reduction,  GearEffect::water_skill_cost_reduction,
        GearEffect::earth_skill_cost_reduction, GearEffect::wind_skill_cost_reduction,
        GearEffect::light_skill_cost_reduction, GearEffect::dark_skill_cost_reduction};
    const auto gear_effect = [&](GearEffect effect) { return soubi_kouka_chk(app, slot, effect); };

    // Positive values make the skill more expensive. Percentages are added, not multiplied:
    // reductions of 20 and 50 give -70, so a cost of 100 becomes 30.
    int percent = gear_effect(GearEffect::skill_cost_increase) -
                  gear_effect(GearEffect::skill_cost_reduction);
    if (is_energy_skill(skill))
        percent += gear_effect(GearEffect::energy_skill_cost_increase) -
                   gear_effect(GearEffect::energy_skill_cost_reduction);
    // A skill with several elements gets the reduction for each of them.
    for (int element = 0; element < kElements; ++element)
        if (skill_row(skill).elements >> element & 1)
            percent -= gear_effect(kElementReductions[element]);
    if (has_low_hp_reduction(app, slot)) percent -= kLowHpReduction;
    if (JinkeiKoukaChk(app, slot, Formation::energy_ecology))
        percent -= jinkei_kouka_up_chk(app, slot, kEcologyReduction);
    if (JinkeiKoukaChk(app, slot, Formation::nightmare))
        percent += jinkei_kouka_up_chk(app, slot, kNightmareIncrease);
    // May be below -100; `skill_cost` deals with the negative cost that results.
    return percent;
}

/// Returns the cost of a skill in EP before the changes by equipment and formations.
int base_ep_cost(const GameLib& app, PartySlot slot, int skill) {
    const SkillRow row = skill_row(skill);
    // Such a skill costs a share of the maximum EP, even during confusion: 10 % of 255 EP is 25,
    // rounded down.
    if (row.effect2 == SkillCode::ep_percent_cost) {
        const int percent_of_max_ep = row.param3;
        return app.btl_chr_sp_max[slot] * percent_of_max_ep / 100;
    }
    const int confused_cost = confused_skill_cost(app, slot, skill);
    // A random cost of 0 can't be told apart from not being confused, so the usual cost applies
    // then.
    return confused_cost != 0 ? confused_cost : row.cost;
}

/// Returns the cost of a break skill in gauge bars. Equipment doesn't reduce a cost of one bar.
int break_skill_cost(const GameLib& app, PartySlot slot, const SkillRow& row) {
    // Also keeps a cost of 0 from becoming negative. A cost of 3 with a reduction of 1 becomes 2.
    if (row.cost <= 1) return row.cost;
    return row.cost - soubi_kouka_chk(app, slot, GearEffect::break_skill_cost_reduction);
}

}  // namespace

bool is_cost_raised_by_confusion(const GameLib& app, PartySlot slot, int skill) {
    // The random cost can also be lower than or equal to the usual one, and then this is false
    // although the battler is confused.
    return confused_skill_cost(app, slot, skill) > skill_row(skill).cost;
}

int skill_cost(GameLib& app, PartySlot slot, int skill) {
    constexpr int kMaxCost = 9'999;
    const SkillRow row = skill_row(skill);
    if (is_free_skill(app, slot, row)) return 0;
    const bool is_break_skill = skill >= kFirstBreakSkill && skill < kPartySkills;
    // Break skills leave here because their cost is in bars, and the percentages and limits below
    // are for EP.
    if (is_break_skill) return break_skill_cost(app, slot, row);

    const auto gear_effect = [&](GearEffect effect) { return soubi_kouka_chk(app, slot, effect); };
    int cost = base_ep_cost(app, slot, skill);
    // The division rounds the change towards zero, so reductions come out slightly smaller: 15 EP
    // at -25 % changes by -3, not -3.75, and costs 12.
    cost += cost * cost_change_percent(app, slot, skill) / 100;
    // Looks at the cost in the table, not the calculated one, so a skill with a table cost of 0 is
    // spared this increase.
    if (row.cost != 0) cost += gear_effect(GearEffect::flat_skill_cost_increase);
    // A base cost of 40 at -120 % gives -8 and becomes 1, whereas exactly -100 % gives 0 and stays
    // free.
    if (cost < 0) cost = 1;  // reductions of more than 100 %
    // This effect is added after the correction above, so it also applies to skills that would
    // otherwise cost 0.
    return std::clamp(cost + gear_effect(GearEffect::skill_cost_and_damage), 0, kMaxCost);
}

namespace {

/// Clears the flag that has made this action free (`is_free_skill`), if there is one. Each flag is
/// for one action. If both are set, the second one is for the next action.
void end_free_action(GameLib& app) {
    if (app.first_turn_shadow_flg)
        app.first_turn_shadow_flg = false;
    else
        app.natk_skill_tuigeki_flg = false;
}

}  // namespace

int GetSkillShouhi(GameLib& app, PartySlot slot, int skill) {
    // The cost has to be calculated before the flag is cleared, because `is_free_skill` reads the
    // same flag. In the other order, the free action would be charged.
    const int cost = skill_cost(app, slot, skill);
    const bool is_enemy = app.battle_flg && slot >= app.btl_ply_max;
    // An enemy's action leaves the flags alone, so a free action of the party isn't lost to it.
    if (!is_enemy) end_free_action(app);
    return cost;
}

int SkillUseCountGetChr(const GameLib& app, CharacterId character, int skill) {
    return get(app, saved_use_count(character, skill));
}

void UseSkillCountAdd(GameLib& app, int party_slot, int skill, int times) {
    const SavedValue count = saved_use_count(GetCharaID(app, party_slot), skill);
    // Uses beyond the maximum are dropped.
    if (count.type != SavedValue::Type::none)
        set(app, count, std::min(kMaxSkillUses, get(app, count) + times));
}

int GetSkillLv(const GameLib& app, CharacterId character, int skill) {
    // 12 uses give 12 / 5 + 1 = level 3.
    return std::min(kMaxSkillLevel, SkillUseCountGetChr(app, character, skill) / kUsesPerLevel + 1);
}

int GetSkillGauge(const GameLib& app, CharacterId character, int skill) {
    const int uses = SkillUseCountGetChr(app, character, skill);
    // From 490 uses on, the gauge stays full instead of starting again at 0. Before that it is the
    // remainder: 12 uses give 2, and 489 give 4.
    return uses >= (kMaxSkillLevel - 1) * kUsesPerLevel ? kUsesPerLevel : uses % kUsesPerLevel;
}

int GetSkillLvAddIryoku(const GameLib& app, int party_slot, int skill) {
    constexpr int kStrengthPerLevel = 10, kStrengthAtMaxLevel = 1'000;
    const int level = GetSkillLv(app, GetCharaID(app, party_slot), skill);
    // Level 4 gives 30 and level 98 gives 970. The last level jumps to 1,000 instead of 980.
    return level == kMaxSkillLevel ? kStrengthAtMaxLevel : kStrengthPerLevel * (level - 1);
}

int HaveSkillListFlgChk(const GameLib& app, SkillCode effect, std::optional<int> strength) {
    for (int i = 0; i < app.have_item_list_max; ++i) {
        const SkillRow row = skill_row(app.have_item_list[i]);
        const bool has_effect = row.effect1 == effect || row.effect2 == effect;
        // The strength is compared with `param1` whichever of the two effects matched.
        const bool has_strength = !strength || row.param1 == *strength;
        if (has_effect && has_strength) return i;
    }
    return -1;
}

int now_break_skl_lv(const GameLib& app, CharacterId character, int tier) {
    const int uses = get(app, saved::break_skill_experience(tier, character));
    // The level is the number of thresholds reached, and a threshold counts as soon as the uses
    // equal it. With thresholds of 10, 30 and 60, for example, 30 uses would give level 2.
    return static_cast<int>(std::ranges::count_if(GDAT::break_skill_lv_tbl,
                                                  [&](int needed) { return uses >= needed; }));
}

std::string GetSkillName(int skill, int plus) {
    const int party_skill_count = ISTR::skill_name_tbl.size();
    // Has to be checked before the name tables, because these names are built from the companion
    // in `param1`. `plus` isn't shown for them, nor for enemy skills.
    if (skill_row(skill).effect1 == SkillCode::companion_summon) {
        if (skill == special_skill::all_companions) return message::everybody_come;
        return std::string(MSTR::hitogataNameTbl[skill_row(skill).param1]) + "召喚";
    }
    // Enemy skills continue the numbering after the party's names, so the id `party_skill_count` +
    // 3 is entry 3 of the enemy table.
    if (skill >= party_skill_count)
        return std::string(ISTR::enemy_skill_name_tbl[skill - party_skill_count]);
    std::string name(ISTR::skill_name_tbl[skill]);
    if (plus > 0) name += "+" + std::to_string(plus);
    return name;
}

}  // namespace seirinki
