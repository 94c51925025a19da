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

/// With a mouse or finger nobody is marked until the first tap, so that what is framed is always
/// what the next tap takes. An enemy may have been tapped before, over the menu.
bool aims_at_nobody(const GameLib& app);
void aim_at_nobody(GameLib& app, bool nobody);

/// Puts the cursor on a first target and lists everybody whom the range covers from there.
void BtlFastTargetSet(GameLib& app, bool enemies, int range);
/// The same for the command being prepared.
void BtlFastTargetSet_2(GameLib& app, bool enemies);

/// The area from which the chosen skill really works when it is aimed at `area`.
int BtlSkillTargetChk(const GameLib& app, AreaNo area);
/// For skills that cover fixed areas: whether the cursor stands on them. If not, it goes there.
bool IsBtlAtkAreaKoteiType(GameLib& app);

/// The enemy at whom the next cursor begins: the one aimed at last, else the first that one sees.
BattlerNo first_target(const GameLib& app);
/// The enemy that the party has aimed at.
void remember_aim(GameLib& app, BattlerNo enemy, AreaNo area);
void forget_aim(GameLib& app);

}  // namespace seirinki
