#include "battle/auto/auto_battle.h"

#include <algorithm>
#include <functional>

#include "battle/action.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_effects.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/auto/action_estimates.h"
#include "battle/auto/party_needs.h"
#include "battle/auto/skill_choice.h"
#include "battle/commands/menu.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/motions.h"
#include "common/random.h"
#include "data/engine/menus.h"
#include "data/tables/ailments.h"
#include "data/tables/auto_battle.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/tactics.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDefendAction = 99;  ///< in addition to the values of `tactic_action`
constexpr int kMaxTries = 31, kMaxRolls = 100;
/// Skills and items are taken from the list `have_item_list`, so the chosen one becomes its first
/// entry.
constexpr int kListIndex = 0;

/// Continues with the phase after the command. Call this after an action has been chosen.
void finish_command(GameLib& app) {
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = after_action_step::begin;
}

void prepare_skill(GameLib& app, int skill, int target, BattleArea area) {
    app.have_item_list[kListIndex] = static_cast<std::int16_t>(skill);
    app.Attack_Target = target;
    BtlSkillUseDataSet(app, kListIndex, area);
    finish_command(app);
}

/// Returns the action that a character's tactics assign to a random number, or `kDefendAction` if
/// they forbid every action. Each action covers `percent_per_weight` numbers per point of weight.
int action_for_roll(const GameLib& app, CharacterId character, int roll, int percent_per_weight) {
    int end = 0;
    for (int entry = 0; entry < SYSDAT::SakusenListNarabi.size(); ++entry) {
        const int weight = kNeverRating - GetCharaSakusen(app, character, entry);
        end += weight * percent_per_weight;
        if (roll < end) return SYSDAT::SakusenListNarabi[entry];
    }
    return kDefendAction;
}

/// Picks one of the actions that a character's tactics allow, at random by weight. A sealed
/// character can only attack or defend.
int pick_random_action(GameLib& app, CharacterId character) {
    const int total = GetSakusenTypeTblTotalValue(app, character), percent_per_weight = 100 / total;
    const bool is_sealed = IsBtlSkillLock(app, acting_battler(app));
    for (int rolls = 1; rolls < kMaxRolls; ++rolls) {
        const int roll = srnd(app) % (percent_per_weight * total);
        const int action = action_for_roll(app, character, roll, percent_per_weight);
        const bool is_possible =
            !is_sealed || action == tactic_action::attack || action == kDefendAction;
        if (is_possible) return action;
    }
    return kDefendAction;
}

void attack_first_enemy(GameLib& app, int idx) {
    const int target =
        BtlChangeDeathTarget(app, BtlEmyFastAreaTargetGet(app), TargetReplacement::first);
    app.btl_com_dat = command::attack;
    app.btl_keep_sp = app.btl_chr_sp_write[idx];
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, idx, app.btl_chr_area[target]);
}

/// Returns the area to aim a skill at in order to hit a target. Skills that cover several areas are
/// aimed where they hit the most enemies.
int best_area(const GameLib& app, int skill, int idx, int target) {
    const int range = GetSkillTargetType(app, skill, idx);
    int best_so_far = app.btl_chr_area[target];
    const bool is_independent_of_area = range < range_code::column;
    if (is_independent_of_area) return best_so_far;
    const Action action{idx, BtlSkillModeGet(skill), skill};
    std::size_t max_hits = 0;
    for (int area = kFirstEnemyArea; area < kAreas; ++area) {
        const std::size_t hits = battlers_in_range(app, action, area, range).size();
        if (hits <= max_hits) continue;
        max_hits = hits;
        best_so_far = area;
    }
    return best_so_far;
}

/// Sorts skills for a story fight by how much they would weaken the enemies, best first. Leaves out
/// skills that would only heal them.
std::vector<int> skills_by_rating(GameLib& app, int idx, int target,
                                  const std::vector<int>& skills) {
    std::vector<std::pair<double, int>> rated;
    for (const int skill : skills) {
        const double rating = attack_rating(app, idx, skill, best_area(app, skill, idx, target));
        if (rating > 0) rated.emplace_back(rating, skill);
    }
    std::ranges::stable_sort(rated, std::greater{}, &std::pair<double, int>::first);
    std::vector<int> sorted;
    for (const auto& [rating, skill] : rated) sorted.push_back(skill);
    return sorted;
}

void use_skill_on_enemy(GameLib& app, int idx, const AimedSkill& aimed) {
    app.btl_com_dat = BtlSkillModeGet(aimed.skill);
    prepare_skill(app, aimed.skill, aimed.target, best_area(app, aimed.skill, idx, aimed.target));
}

bool use_weakening_skill(GameLib& app, int idx, const std::vector<int>& skills) {
    const AimedSkill aimed = skill_all_up_kouka_tag_chk2(app, skills);
    if (aimed.skill == -1) return false;
    use_skill_on_enemy(app, idx, aimed);
    return true;
}

/// Uses the strongest attack skill available, or occasionally a weaker one or one that weakens
/// enemies. Returns false if there is none.
bool use_attack_skill(GameLib& app, int idx, SkillPool pool) {
    constexpr int kUsualChoiceChance = 80;
    const auto learned = BtlAutoUseSkillListSet(app, idx, pool, SkillPurpose::attack);
    if (has_weakening_skill(learned) && srnd(app) % 100 >= kUsualChoiceChance)
        return use_weakening_skill(app, idx, learned);
    const int target =
        BtlChangeDeathTarget(app, BtlEmyFastAreaTargetGet(app), TargetReplacement::first);
    auto skills = bh_item_list_sort(app, learned, idx);
    if (!app.normalBtlMode) skills = skills_by_rating(app, idx, target, skills);
    for (const int skill : skills) {
        const bool is_last = skill == skills.back();
        if (srnd(app) % 100 >= kUsualChoiceChance && !is_last) continue;
        if (skill_row(skill).effect1 == SkillCode::revival || !koudou_ply_chk(app, skill) ||
            is_cost_raised_by_confusion(app, idx, skill))
            continue;
        use_skill_on_enemy(app, idx, {skill, target});
        return true;
    }
    return false;
}

/// Chooses a skill that revives a fallen member. If none can be cast now, chooses nothing, so that
/// wounded members can be healed instead.
AimedSkill choose_revival_skill(GameLib& app, const std::vector<int>& skills, int idx) {
    const int defeated = find_defeated_member(app);
    if (defeated == -1) return {};
    const auto find_usable_skill = [&](const List<int>& candidates) {
        for (const int skill : candidates) {
            const bool is_reachable =
                GetSkillTargetType(app, skill, idx) != range_code::neighbours ||
                are_neighbours(app, idx, defeated);
            if (is_reachable && std::ranges::count(skills, skill) &&
                IsBtlSelectSkillUse(app, skill))
                return skill;
        }
        return -1;
    };
    const int skill_for_all =
        count_defeated_members(app) >= 2 ? find_usable_skill(GDAT::zen_revival_skl_tbl) : -1;
    return {skill_for_all != -1 ? skill_for_all : find_usable_skill(GDAT::revival_skl_tbl),
            defeated};
}

enum class HealingScope { single, single_or_all };

AimedSkill choose_healing_skill(GameLib& app, const std::vector<int>& skills, int idx, int percent,
                                HealingScope scope) {
    constexpr int kHurtGroupPercent = 40;
    const int wounded = find_lowest_hp(app, percent);
    if (wounded == -1) return {};
    int skill = -1;
    if (scope == HealingScope::single_or_all && count_low_hp(app, kHurtGroupPercent) >= 2)
        skill = best_heel_skill_get(app, skills, idx, wounded, HealingTarget::party);
    if (skill == -1) skill = best_heel_skill_get(app, skills, idx, wounded, HealingTarget::member);
    return {skill, wounded};
}

constexpr int kBadlyHurtPercent = 30, kHurtPercent = 50;  ///< percentage of HP left

/// Chooses a skill for members who have fallen or are badly hurt. In story fights, also helps
/// members who are only hurt.
AimedSkill choose_rescue_skill(GameLib& app, const std::vector<int>& skills, int idx) {
    if (const AimedSkill help =
            choose_healing_skill(app, skills, idx, kBadlyHurtPercent, HealingScope::single_or_all);
        help.skill != -1)
        return help;
    if (const AimedSkill help = choose_revival_skill(app, skills, idx); help.skill != -1)
        return help;
    if (app.normalBtlMode) return {};
    return choose_healing_skill(app, skills, idx, kHurtPercent, HealingScope::single);
}

AimedSkill choose_support_skill(GameLib& app, const std::vector<int>& skills, int idx) {
    if (const AimedSkill help = choose_rescue_skill(app, skills, idx); help.skill != -1)
        return help;
    return skill_all_up_kouka_tag_chk(app, skills);
}

using SkillChooser = AimedSkill (*)(GameLib& app, const std::vector<int>& skills, int idx);

bool use_support_skill(GameLib& app, int idx, SkillPool pool,
                       SkillChooser choose = choose_support_skill) {
    const auto skills = BtlAutoUseSkillListSet(app, idx, pool, SkillPurpose::support);
    const AimedSkill help = choose(app, skills, idx);
    if (help.skill == -1 || !koudou_ply_chk(app, help.skill)) return false;
    const int range = GetSkillTargetType(app, help.skill, idx);
    const int target = range == range_code::neighbours ? idx : help.target;
    const bool is_energy = BtlSkillModeGet(help.skill) == command::energy_skill;
    if (is_energy && repels_energy_skills(app, idx, target)) return false;
    // A skill for a row or column is aimed at its first area.
    int area = app.btl_chr_area[target];
    if (range == range_code::row) area -= area % kPartyColumns;
    if (range == range_code::column) area %= kPartyColumns;
    prepare_skill(app, help.skill, target, area);
    return true;
}

/// An item and the member who needs it most. -1 means none.
struct AimedItem {
    int item = -1, target = -1;
};

/// An ailment, as an index into the tables of ailments, and the party member that has it.
struct AilingMember {
    int ailment, idx;
};
std::vector<AilingMember> ailing_members(const GameLib& app) {
    std::vector<AilingMember> found;
    for (const int kind : GDAT::stat_chk_jyunban) {
        for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
            const bool is_ailing = app.btl_chr_stat[idx] & GDAT::stat_darw_list[kind];
            if (is_ailing && app.btl_chr_hp[idx] > 0) found.push_back({kind, idx});
        }
    }
    return found;
}

AimedSkill choose_cure_skill(GameLib& app, const std::vector<int>& skills, int) {
    const auto ailing = ailing_members(app);
    const auto cure = std::ranges::find_if(skills, [](int skill) {
        return IsSkillFlgSame(skill, SkillCode::ailment_cure) ||
               IsSkillFlgSame(skill, SkillCode::ailment_cure_and_resistance);
    });
    if (ailing.empty() || cure == skills.end()) return {};
    return {*cure, ailing.front().idx};
}

/// Chooses the simplest item that cures the worst ailment for which the party has a remedy.
AimedItem choose_cure_item(const GameLib& app) {
    for (const auto [ailment, idx] : ailing_members(app)) {
        for (const int item : GDAT::heal_item_tbl[ailment]) {
            if (item_get(app, item) > 0) return {item, idx};
        }
    }
    return {};
}

/// Chooses an item for the member with the lowest percentage of HP. Chooses none if all members
/// have more than `percent`.
AimedItem choose_hp_item(const GameLib& app, int percent) {
    const int target = find_lowest_hp(app, percent);
    if (target == -1) return {};
    return {best_heel_item_get(app, target, percent, RestoredPoints::hp), target};
}

/// Like `choose_hp_item`, but for EP.
AimedItem choose_ep_item(const GameLib& app, int percent) {
    const int target = find_lowest_ep(app, percent);
    if (target == -1) return {};
    return {best_heel_item_get(app, target, percent, RestoredPoints::ep), target};
}

AimedItem choose_revival_item(const GameLib& app) {
    const int defeated = find_defeated_member(app);
    for (const int item : GDAT::revival_item_tbl) {
        if (defeated != -1 && item_get(app, item) > 0) return {item, defeated};
    }
    return {};
}

AimedItem choose_item(GameLib& app) {
    constexpr int kLowEpPercent = 25;
    if (const auto choice = choose_hp_item(app, kBadlyHurtPercent); choice.item != -1)
        return choice;
    if (const auto choice = choose_ep_item(app, kLowEpPercent); choice.item != -1) return choice;
    if (!app.normalBtlMode) {
        if (const auto choice = choose_hp_item(app, kHurtPercent); choice.item != -1) return choice;
    }
    if (const auto choice = choose_revival_item(app); choice.item != -1) return choice;
    return choose_cure_item(app);
}

/// Chooses an item for members who are badly hurt or have fallen.
AimedItem choose_rescue_item(const GameLib& app) {
    constexpr int kWoundedPercent = 40;
    const int percent = app.normalBtlMode ? kBadlyHurtPercent : kWoundedPercent;
    const auto choice = choose_hp_item(app, percent);
    return choice.item != -1 ? choice : choose_revival_item(app);
}

bool use_item(GameLib& app, const AimedItem& choice) {
    if (choice.item == -1) return false;
    app.have_item_list[kListIndex] = static_cast<std::int16_t>(choice.item);
    app.Attack_Target = choice.target;
    BtlItemUseDataSet(app, kListIndex, app.btl_chr_area[choice.target]);
    return true;
}

/// Whether a character's tactics permit an action at all. Only tactics customised by the player can
/// forbid one.
bool is_action_allowed(const GameLib& app, CharacterId character, int action) {
    if (GetCharaSakusenType(app, character) != kCustomTactic) return true;
    const auto* entry = std::ranges::find(SYSDAT::SakusenListNarabi, action);
    const auto index = static_cast<int>(entry - SYSDAT::SakusenListNarabi.begin());
    return GetCharaSakusen(app, character, index) != kNeverRating;
}

/// Heals or revives a member in need, with a skill or an item. This takes priority over everything
/// else, however rarely the character's tactics would choose it. Returns false if it isn't needed
/// or not possible.
bool rescue_members(GameLib& app, int idx, CharacterId character) {
    if (find_defeated_member(app) == -1 && find_lowest_hp(app, kHurtPercent) == -1) return false;
    if (is_action_allowed(app, character, tactic_action::energy_support) &&
        use_support_skill(app, idx, SkillPool::element_skills, choose_rescue_skill))
        return true;
    return is_action_allowed(app, character, tactic_action::item) &&
           use_item(app, choose_rescue_item(app));
}

/// Cures an ailment, as the second priority. A cure costs a turn, so in ordinary fights it is used
/// only occasionally, and never by characters with the economy tactic.
bool cure_members(GameLib& app, int idx, CharacterId character) {
    constexpr int kCureChance = 40;
    if (ailing_members(app).empty()) return false;
    const bool is_normal = app.normalBtlMode;
    if (is_normal && GetCharaSakusenType(app, character) == tactic::economy) return false;
    if (is_normal && srnd(app) % 100 >= kCureChance) return false;
    if (is_action_allowed(app, character, tactic_action::energy_support) &&
        use_support_skill(app, idx, SkillPool::element_skills, choose_cure_skill))
        return true;
    return is_action_allowed(app, character, tactic_action::item) &&
           use_item(app, choose_cure_item(app));
}

/// Defends if an enemy in a story fight has charged up a heavy attack. Returns false if none has.
bool defend_if_threatened(GameLib& app, int idx) {
    constexpr int kHeavyLossPercent = 60;
    if (app.normalBtlMode || expected_charged_attack(app, idx).hp_loss_percent < kHeavyLossPercent)
        return false;
    BtlActionDefense(app);
    finish_command(app);
    return true;
}

/// Restores a percentage of every living member's HP, one member after the other.
void heal_members(GameLib& app, int percent) {
    constexpr int kStaggerFrames = 12;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp_write[idx] < 1 || is_summoned(app, idx)) continue;
        BtlDamageReqCtrl(
            app, idx,
            {.amount = BtlHpCalc(app.btl_chr_hp_max[idx], percent), .wait = idx * kStaggerFrames});
    }
}

/// Tries to carry out an action. Returns false if it isn't possible or useful now.
bool try_action(GameLib& app, int idx, int action) {
    switch (action) {
        case tactic_action::attack:
            attack_first_enemy(app, idx);
            return true;
        case tactic_action::break_attack:
            return use_attack_skill(app, idx, SkillPool::break_skills);
        case tactic_action::energy_attack:
            return use_attack_skill(app, idx, SkillPool::element_skills);
        case tactic_action::break_support:
            return use_support_skill(app, idx, SkillPool::break_skills);
        case tactic_action::energy_support:
            return use_support_skill(app, idx, SkillPool::element_skills);
        case tactic_action::item:
            return use_item(app, choose_item(app));
        default:
            BtlActionDefense(app);
            finish_command(app);
            return true;
    }
}

}  // namespace

void auto_brain_set(GameLib& app, int idx) {
    const int character = GetCharaID(app, idx);
    app.selectSkillIdx = 0;
    BtlTargetReset(app);
    if (!IsBtlSkillLock(app, acting_battler(app))) {
        if (rescue_members(app, idx, character) || cure_members(app, idx, character)) return;
    }
    if (defend_if_threatened(app, idx)) return;
    for (int i = 0; i < kMaxTries; ++i) {
        if (try_action(app, idx, pick_random_action(app, character))) return;
    }
    // Nothing else was possible, so attack, unless the player's custom tactics forbid it.
    // Characters who merely prefer to help must attack as well, or the battle would never end.
    const bool can_attack = is_action_allowed(app, character, tactic_action::attack);
    try_action(app, idx, can_attack ? tactic_action::attack : kDefendAction);
}

bool BtlAutoChangeChk(GameLib& app) {
    const bool changed = app.btl_auto_flg != app.btl_auto_flg_keep;
    app.btl_auto_flg = app.btl_auto_flg_keep;
    if (changed) app.sys->stage.set_auto_pose(app, !IsBtlEffectDrawOk(app));
    return changed;
}

void BtlActionDefense(GameLib& app) {
    constexpr int kNoWait = 0;
    const int actor = acting_battler(app);
    app.btl_chr_flg[actor] |= battler_flag::guarding | battler_flag::guard_command;
    app.main_koudou_data[kept_command::current_row][kept_command::command] = menu_command::defend;
    app.sys->stage.animate_party(app, actor, party_motion::pose);
    if (const int percent = soubi_kouka_chk(app, actor, GearEffect::party_heal_on_guard)) {
        heal_members(app, percent);
        BtlItemKoukaMesageSet(app, find_equipped_item(app, actor, GearEffect::party_heal_on_guard));
    }
    if (const int amount = soubi_kouka_chk(app, actor, GearEffect::all_stats_buff_on_guard)) {
        BtlAllParameterUpSet(app, actor, amount, kNoWait);
    }
}

}  // namespace seirinki
