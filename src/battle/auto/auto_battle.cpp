#include "battle/auto/auto_battle.h"

#include <algorithm>

#include "battle/action.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_effects.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/auto/needs.h"
#include "battle/auto/reckoning.h"
#include "battle/auto/skill_choice.h"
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
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/tactics.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDefend = 99, kTries = 31, kDraws = 100;

/// Continues with the phase after the command. Call this after an action has been chosen.
void finish_command(GameLib& app) {
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

void prepare_skill(GameLib& app, int skill, int target, AreaNo area) {
    app.have_item_list[0] = static_cast<std::int16_t>(skill);
    app.Attack_Target = target;
    BtlSkillUseDataSet(app, 0, area);
    finish_command(app);
}

/// Picks one of the actions that a character's tactics allow, at random by weight.
int draw_action(GameLib& app, CharacterNo character) {
    const int total = GetSakusenTypeTblTotalValue(app, character), unit = 100 / total;
    const bool sealed = IsBtlSkillLock(app, -1);
    for (int draw = 1; draw < kDraws; ++draw) {
        const int luck = srnd(app) % (unit * total);
        int sum = 0;
        for (int entry = 0; entry < SYSDAT::SakusenListNarabi.size(); ++entry) {
            const int weight = kNeverDone - GetCharaSakusen(app, character, entry);
            sum += weight * unit;
            if (weight == 0 || luck >= sum) continue;
            const int action = SYSDAT::SakusenListNarabi[entry];
            if (sealed && action != tactic_action::attack) break;
            return action;
        }
        if (sum == 0) return kDefend;
    }
    return kDefend;
}

void attack(GameLib& app, int idx) {
    const int target = BtlChangeDeathTarget(app, BtlEmyFastAreaTargetGet(app), Instead::first);
    app.btl_com_dat = command::attack;
    app.btl_keep_sp = app.btl_chr_sp_write[idx];
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, idx, app.btl_chr_area[target]);
}

/// Returns the area to aim a skill at in order to hit a target. Skills that cover several areas are
/// aimed where they hit the most enemies.
int area_for(const GameLib& app, int skill, int idx, int target) {
    const int range = GetSkillTargetType(app, skill, idx);
    int best = app.btl_chr_area[target];
    if (range < range_code::column) return best;
    const Action action{idx, BtlSkillModeGet(skill), skill};
    std::size_t most = 0;
    for (int area = kPartyAreas; area < kAreas; ++area) {
        const std::size_t hit = reached_by(app, action, area, range).size();
        if (hit <= most) continue;
        most = hit;
        best = area;
    }
    return best;
}

/// Sorts skills for a story fight by how much they would weaken the enemies, best first. Leaves out
/// skills that would only heal them.
std::vector<int> suited(GameLib& app, int idx, int target, const std::vector<int>& skills) {
    std::vector<std::pair<double, int>> rated;
    for (const int skill : skills) {
        const double worth = reckoned_worth(app, idx, skill, area_for(app, skill, idx, target));
        if (worth > 0) rated.emplace_back(-worth, skill);
    }
    std::ranges::stable_sort(rated, {}, &std::pair<double, int>::first);
    std::vector<int> sorted;
    for (const auto& [worth, skill] : rated) sorted.push_back(skill);
    return sorted;
}

void use_on_enemy(GameLib& app, int idx, const Aimed& choice) {
    app.btl_com_dat = BtlSkillModeGet(choice.skill);
    prepare_skill(app, choice.skill, choice.target,
                  area_for(app, choice.skill, idx, choice.target));
}

/// Uses the strongest attack skill available, or occasionally a weaker one or one that weakens
/// enemies. Returns false if there is none.
bool hurt(GameLib& app, int idx, bool break_skills) {
    constexpr int kPassesOver = 20;
    const auto known = BtlAutoUseSkillListSet(app, idx, break_skills, false);
    if (knows_to_weaken(known) && srnd(app) % 100 >= 100 - kPassesOver) {
        const Aimed choice = skill_all_up_kouka_tag_chk2(app, known);
        if (choice.skill != -1) use_on_enemy(app, idx, choice);
        return choice.skill != -1;
    }
    const int target = BtlChangeDeathTarget(app, BtlEmyFastAreaTargetGet(app), Instead::first);
    auto skills = bh_item_list_sort(app, known, idx);
    if (!app.normalBtlMode) skills = suited(app, idx, target, skills);
    for (const int skill : skills) {
        const bool last = skill == skills.back();
        if (srnd(app) % 100 >= 100 - kPassesOver && !last) continue;
        if (skill_row(skill).effect1 == SkillCode::revives || !koudou_ply_chk(app, skill) ||
            is_dearer_now(app, idx, skill))
            continue;
        use_on_enemy(app, idx, {skill, target});
        return true;
    }
    return false;
}

/// Chooses a skill that revives a fallen member. If none can be cast now, chooses nothing, so that
/// wounded members can be healed instead.
Aimed choose_revival(GameLib& app, const std::vector<int>& skills, int idx) {
    const int fallen = lowest_hp(app, 0);
    if (fallen == -1) return {};
    const auto find = [&](const List<int>& known) {
        for (const int skill : known) {
            const bool near = GetSkillTargetType(app, skill, idx) != range_code::neighbours ||
                              IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[fallen]);
            if (near && std::ranges::count(skills, skill) && IsBtlSelectSkillUse(app, skill))
                return skill;
        }
        return -1;
    };
    const int for_all = count_low_hp(app, 0) >= 2 ? find(GDAT::zen_revival_skl_tbl) : -1;
    return {for_all != -1 ? for_all : find(GDAT::revival_skl_tbl), fallen};
}

enum class Reach { one, all_too };

Aimed choose_healing(GameLib& app, const std::vector<int>& skills, int idx, int percent,
                     Reach reach) {
    constexpr int kManyHurt = 40;
    const int hurt = lowest_hp(app, percent);
    if (hurt == -1) return {};
    int skill = -1;
    if (reach == Reach::all_too && count_low_hp(app, kManyHurt) >= 2)
        skill = best_heel_skill_get(app, skills, idx, hurt, true);
    if (skill == -1) skill = best_heel_skill_get(app, skills, idx, hurt, false);
    return {skill, hurt};
}

constexpr int kBadlyHurt = 30, kHurt = 50;  ///< percentage of HP left

/// Chooses a skill for members who have fallen or are badly hurt. In story fights, also helps
/// members who are only hurt.
Aimed choose_rescue(GameLib& app, const std::vector<int>& skills, int idx) {
    if (const Aimed help = choose_healing(app, skills, idx, kBadlyHurt, Reach::all_too);
        help.skill != -1)
        return help;
    if (const Aimed help = choose_revival(app, skills, idx); help.skill != -1) return help;
    if (app.normalBtlMode) return {};
    return choose_healing(app, skills, idx, kHurt, Reach::one);
}

Aimed choose_help(GameLib& app, const std::vector<int>& skills, int idx) {
    if (const Aimed help = choose_rescue(app, skills, idx); help.skill != -1) return help;
    return skill_all_up_kouka_tag_chk(app, skills);
}

using HelpChoice = Aimed (*)(GameLib& app, const std::vector<int>& skills, int idx);

bool help(GameLib& app, int idx, bool break_skills, HelpChoice choose = choose_help) {
    const auto skills = BtlAutoUseSkillListSet(app, idx, break_skills, true);
    const Aimed help = choose(app, skills, idx);
    if (help.skill == -1 || !koudou_ply_chk(app, help.skill)) return false;
    const int range = GetSkillTargetType(app, help.skill, idx);
    const int target = range == range_code::neighbours ? idx : help.target;
    const bool energy = BtlSkillModeGet(help.skill) == command::energy_skill;
    if (energy && turns_energy_away(app, idx, target)) return false;
    int area = app.btl_chr_area[target];
    if (range == range_code::row) area -= area % kPartyColumns;
    if (range == range_code::column) area %= kPartyColumns;
    prepare_skill(app, help.skill, target, area);
    return true;
}

/// An item and the member who needs it most. -1 means none.
struct ItemChoice {
    int item = -1, target = -1;
};

/// An ailment, as an index into the tables of ailments, and the party member that has it.
struct Sufferer {
    int ailment, idx;
};
std::vector<Sufferer> sufferers(const GameLib& app) {
    std::vector<Sufferer> found;
    for (const int kind : GDAT::stat_chk_jyunban) {
        for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
            const bool suffers = app.btl_chr_stat[idx] & GDAT::stat_darw_list[kind];
            if (suffers && app.btl_chr_hp[idx] > 0) found.push_back({kind, idx});
        }
    }
    return found;
}

Aimed choose_cure_skill(GameLib& app, const std::vector<int>& skills, int) {
    const auto suffering = sufferers(app);
    const auto cure = std::ranges::find_if(skills, [](int skill) {
        return IsSkillFlgSame(skill, SkillCode::cures_ailments) ||
               IsSkillFlgSame(skill, SkillCode::cures_for_good);
    });
    if (suffering.empty() || cure == skills.end()) return {};
    return {*cure, suffering.front().idx};
}

/// Chooses the simplest item that cures the worst ailment for which the party has a remedy.
ItemChoice choose_cure(const GameLib& app) {
    for (const auto [ailment, idx] : sufferers(app)) {
        for (const int item : GDAT::heal_item_tbl[ailment]) {
            if (item_get(app, item) > 0) return {item, idx};
        }
    }
    return {};
}

ItemChoice choose_potion(const GameLib& app, int target, int percent, bool ep) {
    return {target == -1 ? -1 : best_heel_item_get(app, target, percent, ep), target};
}

ItemChoice choose_revival_item(const GameLib& app) {
    const int fallen = lowest_hp(app, 0);
    for (const int item : GDAT::revival_item_tbl) {
        if (fallen != -1 && item_get(app, item) > 0) return {item, fallen};
    }
    return {};
}

ItemChoice choose_item(GameLib& app) {
    constexpr int kTired = 25;
    if (const auto it = choose_potion(app, lowest_hp(app, kBadlyHurt), kBadlyHurt, false);
        it.item != -1)
        return it;
    if (const auto it = choose_potion(app, lowest_ep(app, kTired), kTired, true); it.item != -1)
        return it;
    if (!app.normalBtlMode) {
        const auto it = choose_potion(app, lowest_hp(app, kHurt), kHurt, false);
        if (it.item != -1) return it;
    }
    if (const auto it = choose_revival_item(app); it.item != -1) return it;
    return choose_cure(app);
}

/// Chooses an item for members who are badly hurt or have fallen.
ItemChoice choose_rescue_item(const GameLib& app) {
    constexpr int kInNeed = 40;
    const int percent = app.normalBtlMode ? kBadlyHurt : kInNeed;
    const auto it = choose_potion(app, lowest_hp(app, percent), percent, false);
    return it.item != -1 ? it : choose_revival_item(app);
}

bool use_item(GameLib& app, const ItemChoice& choice) {
    if (choice.item == -1) return false;
    app.have_item_list[0] = static_cast<std::int16_t>(choice.item);
    app.Attack_Target = choice.target;
    BtlItemUseDataSet(app, 0, app.btl_chr_area[choice.target]);
    return true;
}

/// Whether a character's tactics permit an action at all. Only tactics customised by the player can
/// forbid one.
bool is_allowed(const GameLib& app, CharacterNo character, int action) {
    if (GetCharaSakusenType(app, character) != kOwnTactic) return true;
    const auto* entry = std::ranges::find(SYSDAT::SakusenListNarabi, action);
    const auto place = static_cast<int>(entry - SYSDAT::SakusenListNarabi.begin());
    return GetCharaSakusen(app, character, place) != kNeverDone;
}

/// Heals or revives a member in need, with a skill or an item. This takes priority over everything
/// else, however rarely the character's tactics would choose it. Returns false if it isn't needed
/// or not possible.
bool save_lives(GameLib& app, int idx, CharacterNo character) {
    if (lowest_hp(app, 0) == -1 && lowest_hp(app, kHurt) == -1) return false;
    if (is_allowed(app, character, tactic_action::energy_support) &&
        help(app, idx, false, choose_rescue))
        return true;
    return is_allowed(app, character, tactic_action::item) &&
           use_item(app, choose_rescue_item(app));
}

/// Cures an ailment, as the second priority. A cure costs a turn, so in ordinary fights it is used
/// only occasionally, and never by characters with the economy tactic.
bool cure_friends(GameLib& app, int idx, CharacterNo character) {
    constexpr int kSaves = 3, kPercent = 40;
    if (sufferers(app).empty()) return false;
    const bool plain = app.normalBtlMode;
    if (plain && GetCharaSakusenType(app, character) == kSaves) return false;
    if (plain && srnd(app) % 100 >= kPercent) return false;
    if (is_allowed(app, character, tactic_action::energy_support) &&
        help(app, idx, false, choose_cure_skill))
        return true;
    return is_allowed(app, character, tactic_action::item) && use_item(app, choose_cure(app));
}

/// Defends if an enemy in a story fight has charged up a heavy attack. Returns false if none has.
bool braces(GameLib& app, int idx) {
    constexpr int kGreat = 60;
    if (app.normalBtlMode || awaited_blow(app, idx).loss < kGreat) return false;
    BtlActionDefense(app);
    finish_command(app);
    return true;
}

bool try_action(GameLib& app, int idx, int action) {
    switch (action) {
        case tactic_action::attack:
            attack(app, idx);
            return true;
        case tactic_action::break_attack:
        case tactic_action::energy_attack:
            return hurt(app, idx, action == tactic_action::break_attack);
        case tactic_action::break_support:
        case tactic_action::energy_support:
            return help(app, idx, action == tactic_action::break_support);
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
    if (!IsBtlSkillLock(app, -1)) {
        if (save_lives(app, idx, character) || cure_friends(app, idx, character)) return;
    }
    if (braces(app, idx)) return;
    for (int i = 0; i < kTries; ++i) {
        if (try_action(app, idx, draw_action(app, character))) return;
    }
    // Nothing else was possible, so attack, unless the player's custom tactics forbid it.
    // Characters who merely prefer to help must attack as well, or the battle would never end.
    const bool attacks = GetCharaSakusenType(app, character) != kOwnTactic ||
                         GetCharaSakusen(app, character, 0) != kNeverDone;
    try_action(app, idx, attacks ? tactic_action::attack : kDefend);
}

bool BtlAutoChangeChk(GameLib& app) {
    const bool changed = app.btl_auto_flg != app.btl_auto_flg_keep;
    app.btl_auto_flg = app.btl_auto_flg_keep;
    if (changed) app.sys->stage.pose_for_auto(app, !IsBtlEffectDrawOk(app));
    return changed;
}

void BtlActionDefense(GameLib& app) {
    constexpr int kNext = 12, kDefence = 5;
    const int actor = acting_battler(app);
    app.btl_chr_flg[actor] |= mark::guards | mark::guard_command;
    app.main_koudou_data[0][1] = kDefence;
    app.sys->stage.animate_party(app, actor, party_motion::pose);
    const int percent = soubi_kouka_chk(app, actor, WornEffect::guarding_heals_all, 1);
    for (int idx = 0; percent && idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp_write[idx] < 1 || is_summoned(app, idx)) continue;
        BtlDamageReqCtrl(
            app, idx, {.amount = BtlHpCalc(app.btl_chr_hp_max[idx], percent), .wait = idx * kNext});
    }
    if (const int amount = soubi_kouka_chk(app, actor, WornEffect::guarding_raises)) {
        BtlAllParameterUpSet(app, actor, amount, 0);
    }
    if (percent) BtlItemKoukaMesageSet(app, piece_with(app, actor, WornEffect::guarding_heals_all));
}

}  // namespace seirinki
