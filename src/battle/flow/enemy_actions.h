#pragma once

namespace seirinki {
struct GameLib;

// What enemies do in their turns, by their behaviour scripts.

/// The turn of the enemy who acts: chooses, aims and begins its action.
void BtlEmyCommandCtrl(GameLib& app);

/// Chooses an action (`btlAction`) and, for skills, `selectSkillIdx`.
void BtlEmyActionSet(GameLib& app, int idx, bool event_skill);
/// Makes sure that the action makes sense, and whom it is aimed at; in its own turn it begins.
void BtlEmyActonChk(GameLib& app, int idx, bool own_turn);
/// Nobody runs away from these battles.
bool IsBtlEmyEscapeKinsi(const GameLib& app);

/// What an enemy is going to do (`btl_emy_act_keep`): it does so when its turn comes, whatever
/// happens before, as long as it can.
namespace enemy_plan {
enum : int {
    action = 0,
    skill = 1,
    luck = 2,     ///< by which it chooses, from its first plan until it has acted
    line = 3,     ///< of its script that it follows, from 1
    target = 4,   ///< a battler, or one of these:
    hp = 5,       ///< its own when it made the plan
    told = 6,     ///< somebody has warned of it
    spoiled = 7,  ///< by a skill: it will only attack
};
inline constexpr int at_side = 100, at_back_row = 101;
}  // namespace enemy_plan

/// Works out the plan of one enemy, or of all who stand. Luck and what they may do only so often
/// stay as they are.
void BtlEmyKeepActionSet(GameLib& app, int idx, bool in_a_row);
void plan_enemies(GameLib& app);
/// Whether an enemy is going to turn against this battler.
bool plans_against(const GameLib& app, int enemy, int idx);

// Nobody calls these yet; each says what it is for.

/// The skills with which an enemy follows up, in `have_item_list`.
void BtlEmyTuigekiSkillList(GameLib& app, int idx);

}  // namespace seirinki
