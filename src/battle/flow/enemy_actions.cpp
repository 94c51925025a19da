#include "battle/flow/enemy_actions.h"

#include <algorithm>
#include <utility>

#include "battle/actions/living.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_conditions.h"
#include "battle/flow/enemy_events.h"
#include "battle/flow/enemy_skill_targets.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/enemies.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/skills.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNoSkill = -120;

/// Kinds of actions in `btl_emy_act_tbl`.
namespace act {
enum : int {
    attack = 0,
    flee = 1,
    any_skill = 2,
    first_skill = 3,
    last_skill = 7,
    in_turn_of_four = 9,
    then_last = 10,   ///< the skill with index 3 now, index 4 next time
    then_second = 11  ///< the skill with index 3 now, index 1 next time
};
}

int number_of(const GameLib& app, int idx) { return idx - app.btl_ply_max; }
bool is_sealed(const GameLib& app, int idx) { return app.btl_chr_stat[idx] & ailment::seal; }

/// Copies an enemy's skills to `have_item_list`, in order and without gaps.
void list_skills(GameLib& app, int number) {
    const auto& skills = app.btl_emy_skill[number];
    const auto end = std::ranges::copy_if(skills, app.have_item_list.begin(), [](int skill) {
                         return skill != kNoSkill;
                     }).out;
    app.have_item_list_max = static_cast<std::int16_t>(end - app.have_item_list.begin());
}

/// Returns the index of the next skill for an enemy that cycles through its first four or five
/// skills.
int next_in_turn(GameLib& app, int number, int places) {
    std::int8_t& next = app.btl_emy_skl_tbl_no[number];
    const int place = next++;
    if (next >= places) next = 0;
    return place;
}

int any_place(GameLib& app, int number) {
    constexpr int kPlaces[] = {1, 1, 2, 2, 3, 4, 0, 0, 0, 0};
    const int place = kPlaces[srnd(app) % 10];
    const int set = app.monster_dat_tbl[number][enemy_row::skills] - 1;
    const bool known = GDAT::monster_skill_tbl[set][place] < std::ssize(GDAT::skill_data_tbl);
    return known && place < app.have_item_list_max ? place : 0;
}

int place_of(GameLib& app, int number, int kind) {
    if (std::exchange(app.skill_fore_use_flg[number], std::int8_t{0})) return 4;
    if (std::exchange(app.skill_two_use_flg[number], std::int8_t{0})) return 1;
    if (kind == act::then_last) app.skill_fore_use_flg[number] = 1;
    if (kind == act::then_second) app.skill_two_use_flg[number] = 1;
    if (kind == act::then_last || kind == act::then_second) return 3;
    if (kind == act::in_turn_of_four) return next_in_turn(app, number, 4);
    if (kind > act::last_skill) return next_in_turn(app, number, 5);
    if (kind >= act::first_skill) return kind - act::first_skill;
    return any_place(app, number);
}

void choose_skill(GameLib& app, int idx, int skill) {
    app.btlAction = action::skill;
    app.selectSkillIdx = app.btl_chr_skill[idx] = static_cast<std::int16_t>(skill);
}

/// Chooses one of the enemy's skills, or an attack if it has none.
void BtlEmyUseSkillSet(GameLib& app, int idx, int kind) {
    const int number = number_of(app, idx);
    list_skills(app, number);
    app.btlAction = action::attack;
    if (!app.monster_dat_tbl[number][enemy_row::skills] || !app.have_item_list_max) return;
    const int place = std::min(place_of(app, number, kind), app.have_item_list_max - 1);
    choose_skill(app, idx, app.have_item_list[place]);
}

/// Some script lines don't choose an action, but give the enemy additional ones. If this is such a
/// line, applies it once. The next lines then choose the action.
void apply_side_effect(GameLib& app, int idx, const BehaviourEntry& entry, std::int8_t& used) {
    if (!entry.uses || used) return;
    if (entry.action == behaviour::double_action) app.two_active_flg = true;
    const bool more =
        entry.action == behaviour::more_turns ||
        (entry.action == behaviour::more_turns_hard && get(app, place::difficulty) >= kHard);
    if (!more) return;
    app.btl_chr_flg2[idx] |= mark2::two_actions;
    app.btl_chr_turn[idx] = 0;
    ++used;
}

/// Chooses the script line that determines an enemy's action. If the enemy has a plan, this is the
/// planned line, even if its condition no longer holds.
BehaviourEntry choose_entry(GameLib& app, int idx, bool event_skill) {
    const int number = number_of(app, idx);
    const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].entries;
    auto& used = app.btl_emy_ev_cnt[number];
    int& line = app.btl_emy_act_keep[number][enemy_plan::line];
    const int planned = std::exchange(line, 0);
    for (std::size_t i = 0; i < entries.size() && i < used.size(); ++i) {
        const BehaviourEntry& entry = entries.begin()[i];
        const int own = static_cast<int>(i) + 1;
        const bool holds =
            own == planned ||
            ((!entry.uses || used[i] < entry.uses) && holds_in_turn(app, idx, entry) &&
             BtlEmyAdditionalConditionCheck(app, idx, entry.condition2, event_skill));
        if (!holds) continue;
        apply_side_effect(app, idx, entry, used[i]);
        if (planned && own != planned) continue;
        if (entry.action >= behaviour::speak && entry.action != behaviour::use_skill) continue;
        if (entry.uses) ++used[i];
        line = own;
        return entry;
    }
    return entries.size() ? *entries.begin() : BehaviourEntry{};
}

/// Picks an action at random from the row of `btl_emy_act_tbl` that the chosen line refers to.
void act_by(GameLib& app, int idx, int row) {
    const auto choices = GDAT::btl_emy_act_tbl[row];
    const auto drawn = std::ranges::find_if(
        choices, [&](ChanceCode choice) { return srnd(app) % 100 < choice.percent; });
    const int kind = (drawn == choices.end() ? choices[0] : *drawn).code;
    const bool flees = kind == act::flee && !IsBtlEmyEscapeKinsi(app) && !app.isActOver;
    if (flees) {
        app.btlAction = action::flee;
    } else if (kind == act::attack || is_sealed(app, idx)) {
        app.btlAction = action::attack;
    } else {
        BtlEmyUseSkillSet(app, idx, kind);
    }
}

void begin_skill(GameLib& app, int idx) {
    app.btl_chr_flg[idx] |= mark::prepared;
    if (app.isActOver) {
        app.btl_pha = battle_phase::command;
    } else {
        close_action(app);
    }
}

void begin_flight(GameLib& app, int idx) {
    constexpr float kOutside = 16;
    constexpr int kFrames = 30;
    app.Attack_Target = 0;
    app.btl_chr_flg[idx] |= mark::escaped;
    BtlMessageReq(app, say::ran_away(BtlEmyNameGet(app, idx)), {}, 120);
    app.btlCountTime = 60;
    app.btl_chr_vector[idx] = 1;
    Vec3 place = BtlEmyPositionDataGet(app, idx, app.btl_chr_area[idx]);
    place.x = kOutside;
    app.sys->stage.move(app, idx, place, kFrames);
}

void begin_attack(GameLib& app, int idx, bool own_turn, bool aims_anew) {
    int& target = app.Attack_Target;
    if (aims_anew && IsBtlEnemy(app, target)) {
        const int locked = app.tag_lock_idx[number_of(app, idx)];
        target = locked < 0 ? GetBtlEmyFastRandomTarget(app) : locked;
    }
    if (app.btl_chr_hp_write[target] < 1) target = GetBtlEmyFastRandomTarget(app);
    BtlTargetReset(app);
    BtlTargetSet(app, target);
    if (!own_turn) return;
    app.btl_pha = battle_phase::action;
    app.selectSkillIdx = 0;
    app.btl_com_dat = command::attack;
    app.btl_chr_flg[idx] &= ~mark::prepared;
    app.sys->stage.animate_enemy(app, number_of(app, idx), enemy_motion::attack);
    roll_attack(app, idx, target);
}

/// Chooses an enemy's action with the enemy's own random seed, so that in its turn it does what it
/// has planned. The target is chosen with a different seed: if the target falls and a new one is
/// chosen, the rest of the choice stays the same.
void choose_by_own_luck(GameLib& app, int idx, bool event_skill, bool own_turn) {
    auto& plan = app.btl_emy_act_keep[number_of(app, idx)];
    const bool planned = plan[enemy_plan::luck] != 0;
    if (!plan[enemy_plan::luck]) plan[enemy_plan::luck] = srnd(app);
    const Seed others = get_seed(app);
    set_seed(app, Stream::game, plan[enemy_plan::luck]);
    set_seed(app, Stream::game, srnd(app));
    BtlEmyFastTargetSet(app, idx);
    set_seed(app, Stream::game, plan[enemy_plan::luck]);
    BtlEmyActionSet(app, idx, event_skill);
    // If the planned skill had no target and was replaced with an attack, keep the attack, even if
    // the skill has a target by now.
    if (planned && plan[enemy_plan::action] == action::attack) app.btlAction = action::attack;
    BtlEmyActonChk(app, idx, own_turn);
    set_seed(app, Stream::game, others);
    if (own_turn) plan[enemy_plan::luck] = plan[enemy_plan::line] = plan[enemy_plan::told] = 0;
}

}  // namespace

void BtlEmyCommandCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    app.btl_pha = battle_phase::action;
    app.btlCountTime = 0;
    app.btl_com_dat = command::enemy;
    app.btl_chr_flg[actor] &= ~mark::of_last_action;
    choose_by_own_luck(app, actor, false, true);
}

void BtlEmyActionSet(GameLib& app, int idx, bool event_skill) {
    constexpr int kFleesMostly = 59;
    const int number = number_of(app, idx);
    const bool spoiled = std::exchange(app.btl_emy_act_keep[number][enemy_plan::spoiled], 0);
    if (spoiled || is_summoned(app, idx) || IsBtlBerserkerMode(app, idx)) {
        app.btlAction = action::attack;
        return;
    }
    if (app.skill_fore_use_flg[number] || app.skill_two_use_flg[number]) {
        return BtlEmyUseSkillSet(app, idx, act::any_skill);
    }
    const bool shy = (app.btl_chr_flg2[idx] & mark2::metal_like) &&
                     srnd(app) % 100 <= kFleesMostly && app.normalBtlMode;
    if (shy || std::exchange(app.btl_ranaway_flg, false)) {
        app.btlAction = action::flee;
        return;
    }
    const BehaviourEntry entry = choose_entry(app, idx, event_skill);
    if (entry.action != behaviour::use_skill) return act_by(app, idx, entry.action);
    choose_skill(app, idx, entry.argument);
    if (is_sealed(app, idx)) app.btlAction = action::attack;
}

void BtlEmyActonChk(GameLib& app, int idx, bool own_turn) {
    bool aims_anew = false;
    if (app.btlAction == action::skill) {
        app.btl_com_dat = BtlSkillModeGet(app.selectSkillIdx);
        const SkillPlan plan = aim_skill(app, idx);
        if (plan == SkillPlan::used) {
            BtlEmySkillTargetAreaSet(app);
            if (own_turn) begin_skill(app, idx);
            return;
        }
        app.btlAction = action::attack;
        aims_anew = plan == SkillPlan::attacks_anybody;
        if (IsBtlEnemy(app, app.Attack_Target)) BtlEmyFastTargetSet(app, idx);
    }
    if (app.btlAction == action::flee) {
        if (own_turn) begin_flight(app, idx);
        return;
    }
    begin_attack(app, idx, own_turn, aims_anew);
}

bool IsBtlEmyEscapeKinsi(const GameLib& app) {
    return !app.normalBtlMode || is_precious_lure(get(app, place::monster_group));
}

void BtlEmyKeepActionSet(GameLib& app, int idx, bool in_a_row) {
    const Unchanged<Timeline, BattlerPlaces, BattlerStats, OneAction, OneTurn, OneBattle> kept(app);
    const UnchangedFields kept_too(app.btl_chr_kisuu_turn_cnt, app.btlAction);
    const int number = number_of(app, idx);
    auto& plan = app.btl_emy_act_keep[number];
    if (!plan[enemy_plan::luck]) plan[enemy_plan::hp] = app.btl_chr_hp[idx];
    app.btl_act_que_tbl[0] = static_cast<std::int16_t>(idx);
    ++app.btl_chr_turn[idx];
    const BehaviourEntry* event = BtlEmyEventChk_2(app, number, !in_a_row);
    if (event && event->action == behaviour::cast_now) {
        app.btlAction = action::skill;
        app.selectSkillIdx = event->argument;
        app.Attack_Target = GetBtlEmyEventSkillTarget(app, event->argument);
    } else {
        choose_by_own_luck(app, idx, !in_a_row, false);
    }
    plan[enemy_plan::action] = app.btlAction;
    plan[enemy_plan::skill] = app.selectSkillIdx;
    plan[enemy_plan::target] = app.Attack_Target;
    if (app.btlAction == action::skill) {
        const int range = GetSkillTargetType(app, app.selectSkillIdx, idx);
        if (range == 3 || range == 4) plan[enemy_plan::target] = enemy_plan::at_side;
        if (range == 5) plan[enemy_plan::target] = enemy_plan::at_back_row;
    }
}

void plan_enemies(GameLib& app) {
    const Seed others = get_seed(app);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool spoiled = app.btl_emy_act_keep[number_of(app, idx)][enemy_plan::spoiled];
        if (app.btl_chr_hp[idx] > 0 && !spoiled) BtlEmyKeepActionSet(app, idx, false);
    }
    set_seed(app, Stream::game, others);
}

bool plans_against(const GameLib& app, int enemy, int idx) {
    return IsBtlEnemy(app, enemy) &&
           app.btl_emy_act_keep[number_of(app, enemy)][enemy_plan::target] == idx;
}

void BtlEmyTuigekiSkillList(GameLib& app, int idx) {
    constexpr std::int16_t kFallback = 162;
    const int number = number_of(app, idx);
    const int have = app.btl_emy_have_skill_max[number];
    const int looked_at = std::min(have > 2 ? have - 1 : have, 5);
    app.have_item_list_max = 0;
    for (int i = 0; i < looked_at; ++i) {
        const std::int16_t skill = app.btl_emy_skill[number][i];
        if (skill >= 0 && IsDamageTypeSkill(skill)) {
            app.have_item_list[app.have_item_list_max++] = skill;
        }
    }
    if (!app.have_item_list_max) app.have_item_list[app.have_item_list_max++] = kFallback;
}

}  // namespace seirinki
