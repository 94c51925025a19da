#pragma once

#include "common/numbers.h"
#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Choosing a target. The cursor moves over the areas of one side; a second tap on the same place,
// or the confirm key, takes the target.

/// Run one frame of aiming at the party, and at the enemies.
void BtlChrSelectCtrl(GameLib& app);
void BtlEmySelectCtrl(GameLib& app);

/// Lists all battlers that the command would reach from the cursor.
void BtlTargetCursorCtrl(GameLib& app);

/// Starts aiming a skill: at the party for skills that help it, else at the enemies.
void BtlSkillUseInit(GameLib& app, int skill);

/// Whether keys move the cursor over the enemies' side with this range.
bool IsBtlCursorMoveEmy(int range);

/// Whether the chosen skill or item can have any effect on an enemy.
bool IsBtlEmySkillKoukaOk(const GameLib& app, int idx);
/// How many columns of the party's side the cursor visits: those of the members, and those in which
/// companions stand.
int party_columns(const GameLib& app);
/// The brightness of a battler while aiming, in percent: 25 (greyed out) if it can't be a target,
/// else 100.
int BtlChrSelectGetRGB(const GameLib& app, int idx);
/// Whether the command reaches anybody when it is aimed at the area of this battler. Always false
/// for ranges of a single area.
bool IsKyouseiKeyOn(const GameLib& app, int idx);

/// The part of the screen that a battler's figure covers.
Box figure_of(const GameLib& app, BattlerNo idx);

/// The area of the figure that was tapped last: of several the nearest, and -1 for none. The battle
/// view writes where the figures are.
int GetTapNearChrArea(const GameLib& app);
int GetTapNearEmyArea(const GameLib& app);

}  // namespace seirinki
