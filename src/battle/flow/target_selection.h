#pragma once

#include "common/numbers.h"
#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Aiming. The cursor walks over the areas of one side; a second tap on the same place, or the
// confirm key, takes it.

/// A frame of aiming at the party, and at the enemies.
void BtlChrSelectCtrl(GameLib& app);
void BtlEmySelectCtrl(GameLib& app);

/// Lists everybody whom the command would reach from the cursor.
void BtlTargetCursorCtrl(GameLib& app);

/// Turns to aiming a skill: at its friends or its enemies.
void BtlSkillUseInit(GameLib& app, int skill);

/// Whether keys move the cursor over the enemies' side with this range.
bool IsBtlCursorMoveEmy(int range);

/// Whether the chosen skill or item can do anything with an enemy.
bool IsBtlEmySkillKoukaOk(const GameLib& app, int idx);
/// Columns of the party's side to aim at: the members', and those in which companions stand.
int party_columns(const GameLib& app);
/// Whether a battler is greyed out as a target: 25 or 100 percent.
int BtlChrSelectGetRGB(const GameLib& app, int idx);
/// Whether the command reaches somebody from where a battler stands.
bool IsKyouseiKeyOn(const GameLib& app, int idx);

/// What a battler's figure covers of the screen.
Box figure_of(const GameLib& app, BattlerNo idx);

/// The area whose figure was tapped last; of several the nearest, and -1 for none. The picture
/// writes where they are.
int GetTapNearChrArea(const GameLib& app);
int GetTapNearEmyArea(const GameLib& app);

}  // namespace seirinki
