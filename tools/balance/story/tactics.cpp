#include "balance/story/tactics.h"

#include <algorithm>

#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_properties.h"
#include "battle/auto/action_estimates.h"
#include "battle/auto/auto_battle.h"
#include "battle/auto/party_needs.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/skills.h"
#include "party/items.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki::balance {
namespace {

bool is_alive(const GameLib& app, int idx) { return app.btl_chr_hp[idx] > 0; }

/// The best attack found so far: a skill or the normal attack, and its target area.
struct Choice {
    int skill = kNormalAttack, area = -1;
    double score = -1e9;
};

constexpr int kAnyEnemy = -1;

/// Returns the best attack on any enemy, or on the enemy `target`.
Choice best_attack(GameLib& app, int actor, int target) {
    Choice best;
    std::vector<int> skills{kNormalAttack};
    for (const SkillPool pool : {SkillPool::element_skills, SkillPool::break_skills}) {
        for (const int skill : BtlAutoUseSkillListSet(app, actor, pool, SkillPurpose::attack)) {
            if (IsDamageTypeSkill(skill) && koudou_ply_chk(app, skill)) skills.push_back(skill);
        }
    }
    for (const int skill : skills) {
        for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
            if (!is_alive(app, idx) || (target != kAnyEnemy && idx != target)) continue;
            const int area = app.btl_chr_area[idx];
            const double score = attack_rating(app, actor, skill, area);
            if (score > best.score) best = {skill, area, score};
        }
    }
    return best;
}

void defend(GameLib& app) {
    BtlActionDefense(app);
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = 0;
}

void use_skill(GameLib& app, int skill, int target, int area) {
    app.btl_com_dat = BtlSkillModeGet(skill);
    app.have_item_list[0] = static_cast<std::int16_t>(skill);
    app.Attack_Target = target;
    BtlSkillUseDataSet(app, 0, area);
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = 0;
}

void use_item(GameLib& app, int item, int target) {
    app.have_item_list[0] = static_cast<std::int16_t>(item);
    app.Attack_Target = target;
    BtlItemUseDataSet(app, 0, app.btl_chr_area[target]);
}

/// Revives a member with an item. Returns false if all are alive or there is no such item.
bool try_to_revive(GameLib& app) {
    const int defeated = find_defeated_member(app);
    if (defeated == -1) return false;
    for (const int item : GDAT::revival_item_tbl) {
        if (item_get(app, item) == 0) continue;
        use_item(app, item, defeated);
        return true;
    }
    return false;
}

/// Heals a member with a skill, or several members if they need it. Returns false if there is no
/// skill that would help.
bool try_healing_skill(GameLib& app, int actor, int target) {
    constexpr int kHurtPercent = 60;
    const auto skills =
        BtlAutoUseSkillListSet(app, actor, SkillPool::element_skills, SkillPurpose::support);
    const bool several_hurt = count_low_hp(app, kHurtPercent) >= 2;
    int skill =
        several_hurt ? best_heel_skill_get(app, skills, actor, target, HealingTarget::party) : -1;
    if (skill == -1) skill = best_heel_skill_get(app, skills, actor, target, HealingTarget::member);
    if (skill == -1) return false;
    const int range = GetSkillTargetType(app, skill, actor);
    int area = app.btl_chr_area[range == range_code::neighbours ? actor : target];
    // Areas are numbered row by row. Skills for a row or column need its first area.
    const int column = area % kPartyColumns;
    if (range == range_code::row) area -= column;
    if (range == range_code::column) area = column;
    use_skill(app, skill, target, area);
    return true;
}

/// Heals or revives the member who needs it most, with a skill or an item. Returns false if no
/// member needs healing or nothing would help.
bool try_to_heal(GameLib& app, int actor) {
    constexpr int kLowHpPercent = 45;
    if (try_to_revive(app)) return true;
    const int target = find_lowest_hp(app, kLowHpPercent);
    if (target == -1) return false;
    if (try_healing_skill(app, actor, target)) return true;
    const int item = best_heel_item_get(app, target, kLowHpPercent, RestoredPoints::hp);
    if (item == -1) return false;
    use_item(app, item, target);
    return true;
}

}  // namespace

void attack_first_enemy(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

void choose_automatically(GameLib& app) { auto_brain_set(app, acting_battler(app)); }

void choose_best_action(GameLib& app) {
    constexpr int kDangerousLoss = 40;
    const int actor = acting_battler(app);
    if (try_to_heal(app, actor)) return;
    Choice best = best_attack(app, actor, kAnyEnemy);
    const ChargedAttack hit = expected_charged_attack(app, actor);
    if (hit.hp_loss_percent > kDangerousLoss) {
        // An enemy that can be defeated with two attacks will never get to strike, so attacking is
        // better than defending.
        const int attackers = std::min(2, BtlPlayerMaxGet(app));
        const Choice best_on_attacker = best_attack(app, actor, hit.enemy);
        if (attackers * hp_loss_fraction(app, actor, best_on_attacker.skill, hit.enemy) < 1)
            return defend(app);
        best = best_on_attacker;
    }
    if (best.skill != kNormalAttack)
        return use_skill(app, best.skill, BtlAreaChrGet(app, best.area), best.area);
    app.btl_com_dat = command::attack;
    app.Attack_Target = BtlAreaChrGet(app, best.area);
    BtlNormalAttackDataSet(app, actor, best.area);
}

}  // namespace seirinki::balance
