#pragma once

namespace seirinki {
struct GameLib;

// What enemies do in their turns, by their behaviour scripts.

/// Runs the turn of the acting enemy: chooses, aims and begins its action.
void BtlEmyCommandCtrl(GameLib& app);

/// Chooses an action (`btlAction`) and, for skills, `selectSkillIdx`.
void BtlEmyActionSet(GameLib& app, int idx, bool event_skill);
/// Aims the chosen action, and replaces a skill that would have no effect now by an attack. In the
/// enemy's own turn the action also begins.
void BtlEmyActonChk(GameLib& app, int idx, bool own_turn);
/// Whether enemies can't run away from this battle.
bool IsBtlEmyEscapeKinsi(const GameLib& app);

/// Columns of an enemy's plan (`btl_emy_act_keep`). When its turn comes, the enemy does what it has
/// planned as long as it can, whatever has happened since.
namespace enemy_plan {
enum : int {
    action = 0,
    skill = 1,
    luck = 2,     ///< random seed of its choice, from its first plan until it has acted
    line = 3,     ///< the line of its script that it follows, counted from 1
    target = 4,   ///< a battler, `at_side` or `at_back_row`
    hp = 5,       ///< its own HP when it made the plan
    told = 6,     ///< a line has warned the party of this action
    spoiled = 7,  ///< a skill has spoiled the plan: the enemy will only attack
};
inline constexpr int at_side = 100, at_back_row = 101;
}  // namespace enemy_plan

/// Work out the plan of one enemy, or of all that are alive. The game's random numbers and the
/// counts of limited skills stay as they are.
void BtlEmyKeepActionSet(GameLib& app, int idx, bool in_a_row);
void plan_enemies(GameLib& app);
/// Whether an enemy plans to aim at this battler.
bool plans_against(const GameLib& app, int enemy, int idx);

// Nobody calls these yet; each says what it is for.

/// Lists the skills with which an enemy can follow up an attack, in `have_item_list`.
void BtlEmyTuigekiSkillList(GameLib& app, int idx);

}  // namespace seirinki
