/*
 * Gives the acting party member a command for the turn, in one of three ways: a plain attack on
 * one target, the built-in automatic choice, or a choice by estimates. The last way first tries to
 * revive or heal, and a success there ends the decision. Otherwise it rates the attacks on living
 * enemies, and an expected heavy attack can turn the choice into defence or into an attack on that
 * enemy. The choice reaches the battle code through shared fields of `app`, which are filled in
 * before the action is set up.
 */
#include "balance/story/ways.h"

#include <algorithm>

#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_rows.h"
#include "battle/auto/auto_battle.h"
#include "battle/auto/needs.h"
#include "battle/auto/reckoning.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/skills.h"
#include "party/items.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki::balance {
namespace {

bool lives(const GameLib& app, int idx) { return app.btl_chr_hp[idx] > 0; }

/// The best attack found so far: a skill or the normal attack, and its target area.
struct Choice {
    int skill = kUsualBlow, area = -1;
    // Starts far below ordinary ratings, so the first candidate rated replaces it.
    double worth = -1e9;
};

// Lifts the restriction to one enemy in `best_attack`; -1 can't be the index of a battler.
constexpr int kNobody = -1;

/// Returns the best attack on any enemy, or on the enemy `only`.
Choice best_attack(GameLib& app, int actor, int only) {
    Choice best;
    // The normal attack needs no check and comes first. As only a higher rating replaces the best,
    // a skill that merely equals it loses.
    std::vector<int> skills{kUsualBlow};
    for (const bool gauge : {false, true}) {
        for (const int skill : BtlAutoUseSkillListSet(app, actor, gauge, false)) {
            if (IsDamageTypeSkill(skill) && koudou_ply_chk(app, skill)) skills.push_back(skill);
        }
    }
    for (const int skill : skills) {
        for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
            if (!lives(app, idx) || (only != kNobody && idx != only)) continue;
            const int area = app.btl_chr_area[idx];
            const double worth = reckoned_worth(app, actor, skill, area);
            if (worth > best.worth) best = {skill, area, worth};
        }
    }
    return best;
}

void brace(GameLib& app) {
    BtlActionDefense(app);
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

void use_skill(GameLib& app, int skill, int target, int area) {
    app.btl_com_dat = BtlSkillModeGet(skill);
    app.have_item_list[0] = static_cast<std::int16_t>(skill);
    app.Attack_Target = target;
    BtlSkillUseDataSet(app, 0, area);
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
}

void use_item(GameLib& app, int item, int target) {
    app.have_item_list[0] = static_cast<std::int16_t>(item);
    app.Attack_Target = target;
    BtlItemUseDataSet(app, 0, app.btl_chr_area[target]);
}

/// Heals or revives the member who needs it most, with a skill or an item. Returns false if no
/// member needs healing or nothing would help.
bool heal(GameLib& app, int actor) {
    constexpr int kHurt = 45;
    // With a limit of 0, this looks for a defeated member. If no revival item is left, the code
    // goes on to ordinary healing.
    if (const int fallen = lowest_hp(app, 0); fallen != -1) {
        for (const int item : GDAT::revival_item_tbl) {
            if (item_get(app, item) > 0) return use_item(app, item, fallen), true;
        }
    }
    const int hurt = lowest_hp(app, kHurt);
    if (hurt == -1) return false;
    const auto skills = BtlAutoUseSkillListSet(app, actor, false, true);
    // The limit here is 60, looser than the 45 that triggers healing, so one member at 40 and
    // another at 55 are enough to try a skill for several.
    const bool many = count_low_hp(app, kHurt + 15) >= 2;
    int skill = many ? best_heel_skill_get(app, skills, actor, hurt, true) : -1;
    if (skill == -1) skill = best_heel_skill_get(app, skills, actor, hurt, false);
    if (skill != -1) {
        const int range = GetSkillTargetType(app, skill, actor);
        // Areas are numbered row by row, and a row or column skill needs the first area of its
        // line. If there were three columns, area 5 would become 3 for a row and 2 for a column.
        int area = app.btl_chr_area[range == range_code::neighbours ? actor : hurt];
        if (range == range_code::row) area -= area % kPartyColumns;
        if (range == range_code::column) area %= kPartyColumns;
        use_skill(app, skill, hurt, area);
        return true;
    }
    const int item = best_heel_item_get(app, hurt, kHurt, false);
    if (item == -1) return false;
    use_item(app, item, hurt);
    return true;
}

}  // namespace

void only_strikes(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    app.btl_com_dat = command::attack;
    app.Attack_Target = target;
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

void fights_by_itself(GameLib& app) { auto_brain_set(app, acting_battler(app)); }

void thinks(GameLib& app) {
    constexpr int kGreat = 40;
    const int actor = acting_battler(app);
    if (heal(app, actor)) return;
    Choice best = best_attack(app, actor, kNobody);
    const GreatBlow blow = awaited_blow(app, actor);
    if (blow.loss > kGreat) {
        // An enemy that can be defeated with two attacks will never get to strike, so attacking is
        // better than defending.
        const int strikers = std::min(2, BtlPlayerMaxGet(app));
        const Choice first = best_attack(app, actor, blow.enemy);
        // Two attackers who each take 0.5 of the enemy's HP reach 1, so the member attacks; at
        // 0.45 they reach only 0.9, so the member defends. A lone member must manage it in one
        // attack.
        if (strikers * reckoned_share(app, actor, first.skill, blow.enemy) < 1) return brace(app);
        best = first;
    }
    if (best.skill != kUsualBlow)
        return use_skill(app, best.skill, BtlAreaChrGet(app, best.area), best.area);
    app.btl_com_dat = command::attack;
    app.Attack_Target = BtlAreaChrGet(app, best.area);
    BtlNormalAttackDataSet(app, actor, best.area);
}

}  // namespace seirinki::balance
