#pragma once

#include "common/number_types.h"
#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Selection of a target. The cursor moves over the areas of one side. A second tap on the same
// place, or the confirm key, confirms the target.

/// Run one frame of choosing a target in the party, and among the enemies.
void BtlChrSelectCtrl(GameLib& app);
void BtlEmySelectCtrl(GameLib& app);

/// Lists all battlers that the command would reach from the position of the cursor.
void BtlTargetCursorCtrl(GameLib& app);

/// Starts choosing the target of a skill: in the party for skills that help it, otherwise among the
/// enemies.
void BtlSkillUseInit(GameLib& app, int skill);

/// Whether keys can move the cursor on the enemies' side with this range.
bool IsBtlCursorMoveEmy(int range);

/// Whether the chosen skill or item can have any effect on an enemy.
bool IsBtlEmySkillKoukaOk(const GameLib& app, int idx);
/// Returns how many columns of the party's side the cursor can visit: those of the members, and
/// those in which companions stand.
int party_column_count(const GameLib& app);
/// The brightness of battlers while a target is being chosen, in percent.
inline constexpr int kNormalBrightness = 100, kGreyedOutBrightness = 25;
/// Returns `kGreyedOutBrightness` if a battler can't be a target, otherwise `kNormalBrightness`.
int BtlChrSelectGetRGB(const GameLib& app, int idx);
/// Whether the command covers more than one area, and would reach a battler if it were aimed at the
/// area of battler `idx`.
bool IsKyouseiKeyOn(const GameLib& app, int idx);

/// Returns the part of the screen that a battler's figure covers.
Box figure_bounds(const GameLib& app, BattlerIndex idx);

/// Return the area of the figure that was tapped last, or -1 for none. If several figures were
/// tapped, the nearest one counts. The battle view provides the positions of the figures.
int GetTapNearChrArea(const GameLib& app);
int GetTapNearEmyArea(const GameLib& app);

}  // namespace seirinki
