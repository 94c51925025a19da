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

// Nobody calls these yet; each says what it is for.

/// Works out what an enemy is going to do, for the screens (`btl_emy_act_keep`).
void BtlEmyKeepActionSet(GameLib& app, int idx, bool in_a_row);
/// The skills with which an enemy follows up, in `have_item_list`.
void BtlEmyTuigekiSkillList(GameLib& app, int idx);

}  // namespace seirinki
