#pragma once

namespace seirinki {
struct GameLib;

// The actions of enemies in their turns, which follow behaviour scripts.

/// Runs the turn of the acting enemy: chooses an action and its target, and starts it.
void BtlEmyCommandCtrl(GameLib& app);

/// Chooses an action (`btlAction`) and, if it is a skill, `selectSkillIdx`.
void BtlEmyActionSet(GameLib& app, int idx, bool is_out_of_turn);
/// Chooses the target of the selected action, and replaces a skill that would have no effect now
/// with an attack. In the enemy's own turn, also starts the action.
void BtlEmyActonChk(GameLib& app, int idx, bool own_turn);
/// Whether enemies are unable to flee from this battle.
bool IsBtlEmyEscapeKinsi(const GameLib& app);

/// Columns of an enemy's plan (`btl_emy_act_keep`). In its turn, the enemy does what it has planned
/// if it still can, whatever has happened since.
namespace enemy_plan {
enum : int {
    action = 0,
    skill = 1,
    seed = 2,  ///< random seed of its choice, kept from the first plan until the enemy has acted
    script_line = 3,   ///< the line of its script that the enemy follows, counted from 1
    target = 4,        ///< a battler, `front_rows` or `back_row`
    hp = 5,            ///< the enemy's HP when it made the plan
    is_announced = 6,  ///< a line of dialogue has warned the party of this action
    is_disrupted = 7,  ///< a skill has spoiled the plan, so the enemy will only attack
};
inline constexpr int front_rows = 100, back_row = 101;
}  // namespace enemy_plan

/// Whether an enemy has planned its next action.
bool has_plan(const GameLib& app, int idx);

/// Plan the actions of one enemy, or of all living enemies. The game's random numbers and the
/// counters of limited skills don't change.
void BtlEmyKeepActionSet(GameLib& app, int idx);
void plan_enemy_actions(GameLib& app);
/// Whether an enemy plans to target this battler.
bool plans_to_target(const GameLib& app, int enemy, int idx);

// Not called yet: the function below.

/// Fills `have_item_list` with the skills that an enemy can use to follow up an attack.
void BtlEmyTuigekiSkillList(GameLib& app, int idx);

}  // namespace seirinki
