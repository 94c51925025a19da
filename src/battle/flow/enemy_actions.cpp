#include "battle/flow/enemy_actions.h"

#include <algorithm>
#include <utility>

#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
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
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Kinds of actions in `btl_emy_act_tbl`.
namespace action_code {
enum : int {
    attack = 0,
    flee = 1,
    any_skill = 2,
    first_skill = 3,
    last_skill = 7,
    cycle_four = 9,
    fourth_then_fifth = 10,  ///< the skill with index 3 now, index 4 next time
    fourth_then_second = 11  ///< the skill with index 3 now, index 1 next time
};
}

int enemy_index_of(const GameLib& app, int idx) { return idx - app.btl_ply_max; }
bool is_sealed(const GameLib& app, int idx) { return app.btl_chr_stat[idx] & ailment::seal; }

/// Copies an enemy's skills to `have_item_list`, in order and without gaps.
void list_skills(GameLib& app, int enemy_index) {
    const auto& skills = app.btl_emy_skill[enemy_index];
    const auto end = std::ranges::copy_if(skills, app.have_item_list.begin(), [](int skill) {
                         return skill != kNoEnemySkill;
                     }).out;
    app.have_item_list_max = static_cast<std::int16_t>(end - app.have_item_list.begin());
}

/// Returns the index of the next skill for an enemy that cycles through its first four or five
/// skills.
int next_cycled_index(GameLib& app, int enemy_index, int skill_count) {
    std::int8_t& next = app.btl_emy_skl_tbl_no[enemy_index];
    const int index = next;
    ++next;
    if (next >= skill_count) next = 0;
    return index;
}

int random_skill_index(GameLib& app, int enemy_index) {
    constexpr int kWeightedIndices[] = {1, 1, 2, 2, 3, 4, 0, 0, 0, 0};
    const int index = kWeightedIndices[srnd(app) % std::ssize(kWeightedIndices)];
    const int set = app.monster_dat_tbl[enemy_index][enemy_row::skill_set] - 1;
    const bool is_valid = GDAT::monster_skill_tbl[set][index] < std::ssize(GDAT::skill_data_tbl);
    return is_valid && index < app.have_item_list_max ? index : 0;
}

/// Returns the index of the skill that an enemy uses for an action code. The codes
/// `fourth_then_fifth` and `fourth_then_second` set a flag, which determines the skill next time.
int next_skill_index(GameLib& app, int enemy_index, int code) {
    constexpr int kSecondSkill = 1, kFourthSkill = 3, kFifthSkill = 4;
    if (std::exchange(app.skill_fore_use_flg[enemy_index], std::int8_t{0})) return kFifthSkill;
    if (std::exchange(app.skill_two_use_flg[enemy_index], std::int8_t{0})) return kSecondSkill;
    switch (code) {
        case action_code::fourth_then_fifth:
            app.skill_fore_use_flg[enemy_index] = 1;
            return kFourthSkill;
        case action_code::fourth_then_second:
            app.skill_two_use_flg[enemy_index] = 1;
            return kFourthSkill;
        case action_code::cycle_four:
            return next_cycled_index(app, enemy_index, 4);
        default:
            break;
    }
    // The remaining codes above `last_skill` cycle through five skills.
    if (code > action_code::last_skill) return next_cycled_index(app, enemy_index, 5);
    if (code >= action_code::first_skill) return code - action_code::first_skill;
    return random_skill_index(app, enemy_index);
}

void choose_skill(GameLib& app, int idx, int skill) {
    app.btlAction = action::skill;
    app.selectSkillIdx = app.btl_chr_skill[idx] = static_cast<std::int16_t>(skill);
}

/// Chooses one of the enemy's skills, or an attack if it has none.
void BtlEmyUseSkillSet(GameLib& app, int idx, int code) {
    const int enemy_index = enemy_index_of(app, idx);
    list_skills(app, enemy_index);
    app.btlAction = action::attack;
    if (!app.monster_dat_tbl[enemy_index][enemy_row::skill_set] || !app.have_item_list_max) return;
    const int index =
        std::min(next_skill_index(app, enemy_index, code), app.have_item_list_max - 1);
    choose_skill(app, idx, app.have_item_list[index]);
}

/// Some script lines don't choose an action, but give the enemy additional ones. If this is such a
/// line and wasn't used before, applies it. The next lines then choose the action.
void apply_side_effect(GameLib& app, int idx, const BehaviourEntry& entry, std::int8_t& use_count) {
    if (!entry.uses || use_count) return;
    if (entry.action == behaviour::double_action) app.two_active_flg = true;
    const bool gives_turns =
        entry.action == behaviour::more_turns ||
        (entry.action == behaviour::more_turns_hard && get(app, saved::difficulty) >= kHard);
    if (!gives_turns) return;
    app.btl_chr_flg2[idx] |= battler_flag2::two_actions;
    app.btl_chr_turn[idx] = 0;
    ++use_count;
}

/// Whether a script line doesn't choose an action. Such a line starts a speech, for example, or
/// gives the enemy additional actions.
bool is_event(const BehaviourEntry& entry) {
    return entry.action >= behaviour::speak && entry.action != behaviour::use_skill;
}

/// Chooses the script line that determines an enemy's action. If the enemy has a plan, this is the
/// planned line, even if its condition no longer holds. Earlier lines whose conditions hold still
/// have their side effects.
BehaviourEntry choose_entry(GameLib& app, int idx, bool is_out_of_turn) {
    const int enemy_index = enemy_index_of(app, idx);
    const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].entries;
    auto& use_counts = app.btl_emy_ev_cnt[enemy_index];
    int& chosen_line = app.btl_emy_act_keep[enemy_index][enemy_plan::script_line];
    const int planned_line = std::exchange(chosen_line, 0);
    for (std::size_t i = 0; i < entries.size() && i < use_counts.size(); ++i) {
        const BehaviourEntry& entry = entries.begin()[i];
        const int current_line = static_cast<int>(i) + 1;  // 0 means no planned line
        const bool is_planned = current_line == planned_line;
        const bool is_used_up = entry.uses && use_counts[i] >= entry.uses;
        const bool is_applicable =
            is_planned ||
            (!is_used_up && evaluate_turn_condition(app, idx, entry) &&
             BtlEmyAdditionalConditionCheck(app, idx, entry.condition2, is_out_of_turn));
        if (!is_applicable) continue;
        apply_side_effect(app, idx, entry, use_counts[i]);
        const bool is_chosen = planned_line ? is_planned : true;
        if (!is_chosen || is_event(entry)) continue;
        if (entry.uses) ++use_counts[i];
        chosen_line = current_line;
        return entry;
    }
    return entries.size() ? *entries.begin() : BehaviourEntry{};
}

/// Picks an action at random from the row of `btl_emy_act_tbl` that the chosen line refers to.
void choose_random_action(GameLib& app, int idx, int row) {
    const auto choices = GDAT::btl_emy_act_tbl[row];
    const auto picked = std::ranges::find_if(
        choices, [&](ChanceCode choice) { return srnd(app) % 100 < choice.percent; });
    const int code = (picked == choices.end() ? choices[0] : *picked).code;
    const bool can_flee = code == action_code::flee && !IsBtlEmyEscapeKinsi(app) && !app.isActOver;
    if (can_flee) {
        app.btlAction = action::flee;
    } else if (code == action_code::attack || is_sealed(app, idx)) {
        app.btlAction = action::attack;
    } else {
        BtlEmyUseSkillSet(app, idx, code);
    }
}

void finish_skill_choice(GameLib& app, int idx) {
    app.btl_chr_flg[idx] |= battler_flag::skill_prepared;
    if (app.isActOver) {
        app.btl_pha = battle_phase::command;
    } else {
        start_after_action_phase(app);
    }
}

void begin_escape(GameLib& app, int idx) {
    constexpr float kOffScreenX = 16;
    constexpr int kMoveFrames = 30, kMessageFrames = 120, kActionFrames = 60;
    app.Attack_Target = 0;
    app.btl_chr_flg[idx] |= battler_flag::escaped;
    BtlMessageReq(app, message::ran_away(BtlEmyNameGet(app, idx)), {}, kMessageFrames);
    app.btlCountTime = kActionFrames;
    app.btl_chr_vector[idx] = 1;  // turned away from the party
    Vec3 position = BtlEmyPositionDataGet(app, idx, app.btl_chr_area[idx]);
    position.x = kOffScreenX;
    app.sys->stage.move_battler(app, idx, position, kMoveFrames);
}

void begin_attack(GameLib& app, int idx, bool own_turn, bool needs_new_target) {
    int& target = app.Attack_Target;
    if (needs_new_target && IsBtlEnemy(app, target)) {
        const int locked_target = app.tag_lock_idx[enemy_index_of(app, idx)];
        target = locked_target < 0 ? GetBtlEmyFastRandomTarget(app) : locked_target;
    }
    if (app.btl_chr_hp_write[target] < 1) target = GetBtlEmyFastRandomTarget(app);
    BtlTargetReset(app);
    BtlTargetSet(app, target);
    if (!own_turn) return;
    app.btl_pha = battle_phase::action;
    app.selectSkillIdx = 0;
    app.btl_com_dat = command::attack;
    app.btl_chr_flg[idx] &= ~battler_flag::skill_prepared;
    app.sys->stage.animate_enemy(app, enemy_index_of(app, idx), enemy_motion::attack);
    roll_attack(app, idx, target);
}

/// Returns the target of the action that an enemy has chosen: a battler or, for skills that hit
/// whole rows, one of the special values of `enemy_plan::target`.
int planned_target(const GameLib& app, int idx) {
    if (app.btlAction != action::skill) return app.Attack_Target;
    switch (GetSkillTargetType(app, app.selectSkillIdx, idx)) {
        case range_code::front_row:
        case range_code::two_front_rows:
            return enemy_plan::front_rows;
        case range_code::back_row:
            return enemy_plan::back_row;
        default:
            return app.Attack_Target;
    }
}

/// Whether an enemy plans its next action, or acts in its turn.
enum class Purpose { plan, act };

/// Chooses an enemy's action with the enemy's own random seed, so that in its turn it does what it
/// has planned. The target is chosen with a different seed: if the target falls and a new one is
/// chosen, the rest of the choice stays the same.
void choose_with_own_seed(GameLib& app, int idx, Purpose purpose) {
    const bool own_turn = purpose == Purpose::act;
    auto& plan = app.btl_emy_act_keep[enemy_index_of(app, idx)];
    const bool was_planned = has_plan(app, idx);
    if (!was_planned) plan[enemy_plan::seed] = srnd(app);
    const int action_seed = plan[enemy_plan::seed];
    const Seed game_seed = get_seed(app);
    set_seed(app, RandomStream::game, action_seed);
    const int target_seed = srnd(app);
    set_seed(app, RandomStream::game, target_seed);
    BtlEmyFastTargetSet(app, idx);
    set_seed(app, RandomStream::game, action_seed);
    BtlEmyActionSet(app, idx, !own_turn);
    // If the planned skill had no target and was replaced with an attack, keep the attack, even if
    // the skill has a target by now.
    if (was_planned && plan[enemy_plan::action] == action::attack) app.btlAction = action::attack;
    BtlEmyActonChk(app, idx, own_turn);
    set_seed(app, RandomStream::game, game_seed);
    if (own_turn)
        plan[enemy_plan::seed] = plan[enemy_plan::script_line] = plan[enemy_plan::is_announced] = 0;
}

}  // namespace

bool has_plan(const GameLib& app, int idx) {
    return app.btl_emy_act_keep[enemy_index_of(app, idx)][enemy_plan::seed] != 0;
}

void BtlEmyCommandCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    app.btl_pha = battle_phase::action;
    app.btlCountTime = 0;
    app.btl_com_dat = command::undecided;
    app.btl_chr_flg[actor] &= ~battler_flag::last_action_flags;
    choose_with_own_seed(app, actor, Purpose::act);
}

void BtlEmyActionSet(GameLib& app, int idx, bool is_out_of_turn) {
    constexpr int kFleeChance = 60;
    const int enemy_index = enemy_index_of(app, idx);
    const bool was_disrupted =
        std::exchange(app.btl_emy_act_keep[enemy_index][enemy_plan::is_disrupted], 0);
    if (was_disrupted || is_summoned(app, idx) || IsBtlBerserkerMode(app, idx)) {
        app.btlAction = action::attack;
        return;
    }
    // Some enemies always use two particular skills one after the other.
    const bool is_second_skill_due =
        app.skill_fore_use_flg[enemy_index] || app.skill_two_use_flg[enemy_index];
    if (is_second_skill_due) {
        return BtlEmyUseSkillSet(app, idx, action_code::any_skill);
    }
    const bool flees_by_nature = (app.btl_chr_flg2[idx] & battler_flag2::metal_body) &&
                                 srnd(app) % 100 < kFleeChance && app.normalBtlMode;
    // An event can make the enemy flee, too.
    if (flees_by_nature || std::exchange(app.btl_ranaway_flg, false)) {
        app.btlAction = action::flee;
        return;
    }
    const BehaviourEntry entry = choose_entry(app, idx, is_out_of_turn);
    if (entry.action != behaviour::use_skill) return choose_random_action(app, idx, entry.action);
    choose_skill(app, idx, entry.argument);
    if (is_sealed(app, idx)) app.btlAction = action::attack;
}

void BtlEmyActonChk(GameLib& app, int idx, bool own_turn) {
    bool needs_new_target = false;
    if (app.btlAction == action::skill) {
        app.btl_com_dat = BtlSkillModeGet(app.selectSkillIdx);
        const SkillDecision decision = choose_skill_target(app, idx);
        if (decision == SkillDecision::use_skill) {
            BtlEmySkillTargetAreaSet(app);
            if (own_turn) finish_skill_choice(app, idx);
            return;
        }
        app.btlAction = action::attack;
        needs_new_target = decision == SkillDecision::attack_random_target;
        // The target may still be the ally that the skill was meant for.
        if (IsBtlEnemy(app, app.Attack_Target)) BtlEmyFastTargetSet(app, idx);
    }
    if (app.btlAction == action::flee) {
        if (own_turn) begin_escape(app, idx);
        return;
    }
    begin_attack(app, idx, own_turn, needs_new_target);
}

bool IsBtlEmyEscapeKinsi(const GameLib& app) {
    return !app.normalBtlMode || is_precious_lure(get(app, saved::monster_group));
}

void BtlEmyKeepActionSet(GameLib& app, int idx) {
    // The enemy's next turn is acted out in order to find out what the enemy will do. At the end of
    // this function, `saved_state` and `saved_fields` undo the changes that this makes.
    const StateRestorer<Timeline, BattlerPositions, BattlerStats, OneAction, OneTurn, OneBattle>
        saved_state(app);
    const FieldRestorer saved_fields(app.btl_chr_kisuu_turn_cnt, app.btlAction);
    const int enemy_index = enemy_index_of(app, idx);
    auto& plan = app.btl_emy_act_keep[enemy_index];
    if (!has_plan(app, idx)) plan[enemy_plan::hp] = app.btl_chr_hp[idx];
    app.btl_act_que_tbl[0] = static_cast<std::int16_t>(idx);
    ++app.btl_chr_turn[idx];
    const BehaviourEntry* event = BtlEmyEventChk_2(app, enemy_index, kOutOfTurn);
    if (event && event->action == behaviour::cast_now) {
        app.btlAction = action::skill;
        app.selectSkillIdx = event->argument;
        app.Attack_Target = GetBtlEmyEventSkillTarget(app, event->argument);
    } else {
        choose_with_own_seed(app, idx, Purpose::plan);
    }
    plan[enemy_plan::action] = app.btlAction;
    plan[enemy_plan::skill] = app.selectSkillIdx;
    plan[enemy_plan::target] = planned_target(app, idx);
}

void plan_enemy_actions(GameLib& app) {
    const Seed game_seed = get_seed(app);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool was_disrupted =
            app.btl_emy_act_keep[enemy_index_of(app, idx)][enemy_plan::is_disrupted];
        if (app.btl_chr_hp[idx] > 0 && !was_disrupted) BtlEmyKeepActionSet(app, idx);
    }
    set_seed(app, RandomStream::game, game_seed);
}

bool plans_to_target(const GameLib& app, int enemy, int idx) {
    return IsBtlEnemy(app, enemy) &&
           app.btl_emy_act_keep[enemy_index_of(app, enemy)][enemy_plan::target] == idx;
}

void BtlEmyTuigekiSkillList(GameLib& app, int idx) {
    const int enemy_index = enemy_index_of(app, idx);
    constexpr int kMaxSkills = 5;
    // An enemy with more than two skills doesn't follow up with its last one.
    const int skill_count = app.btl_emy_have_skill_max[enemy_index];
    const int checked_count = std::min(skill_count > 2 ? skill_count - 1 : skill_count, kMaxSkills);
    app.have_item_list_max = 0;
    for (int i = 0; i < checked_count; ++i) {
        const std::int16_t skill = app.btl_emy_skill[enemy_index][i];
        if (skill >= 0 && IsDamageTypeSkill(skill)) {
            app.have_item_list[app.have_item_list_max] = skill;
            ++app.have_item_list_max;
        }
    }
    if (app.have_item_list_max == 0) {
        app.have_item_list[0] = kFallbackEnemySkill;
        app.have_item_list_max = 1;
    }
}

}  // namespace seirinki
