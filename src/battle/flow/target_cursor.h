#pragma once

#include "common/numbers.h"

// Where the target cursor starts, and where it may stand. Some ranges cover fixed areas of a side,
// others snap to the head of a row or column.

namespace seirinki {
struct GameLib;

/// How the cursor behaves with the command being prepared.
enum class CursorKind : int {
    free = 0,
    column = 1,  ///< snaps to the front
    row = 2,     ///< snaps to the first column
    block = 3,
    side = 4,
    own_column = 5,
    back_row = 6,
    middle_row = 7,
    cross = 8,
    own_row = 9,
};
CursorKind BtlAtkRangeTyepGet(GameLib& app);

/// Whether a range begins at the side of a large enemy rather than in its middle.
bool IsTargetAreaTate(GameLib& app, int range);
/// Whether the command being prepared heals wounds.
bool is_healing(const GameLib& app);
/// Whether the command hits a whole side or everybody.
bool IsBtlAtkRangeTypeZen(GameLib& app);

/// Whether no target is marked yet. With a mouse or finger none is marked until the first tap, so
/// that a framed target is always the one that the next tap takes. An enemy may have been tapped
/// before, while the menu was open.
bool aims_at_nobody(const GameLib& app);
void aim_at_nobody(GameLib& app, bool nobody);

/// Puts the cursor on a first target and lists all battlers that the range covers from there.
void BtlFastTargetSet(GameLib& app, bool enemies, int range);
/// The same for the command being prepared.
void BtlFastTargetSet_2(GameLib& app, bool enemies);

/// The area from which the chosen skill really works when it is aimed at `area`.
int BtlSkillTargetChk(const GameLib& app, AreaNo area);
/// For skills that cover fixed areas: whether the cursor stands on one of them. If not, moves it
/// there.
bool IsBtlAtkAreaKoteiType(GameLib& app);

/// The enemy on which the next cursor starts: the one aimed at last, else the first in the order of
/// areas.
BattlerNo first_target(const GameLib& app);
/// Remembers the enemy that the party has aimed at, for `first_target`.
void remember_aim(GameLib& app, BattlerNo enemy, AreaNo area);
void forget_aim(GameLib& app);

}  // namespace seirinki
