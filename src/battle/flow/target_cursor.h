#pragma once

#include "common/number_types.h"

// Where the target cursor starts, and which areas it can move to. Some ranges cover fixed areas of
// a side, others snap to the first area of a row or column.

namespace seirinki {
struct GameLib;

/// How the cursor behaves for the command that is being prepared.
enum class BattleSide;

enum class CursorKind : int {
    any_area = 0,
    column = 1,  ///< snaps to the front area of the column
    row = 2,     ///< snaps to the first area of the row
    block = 3,
    side = 4,
    own_column = 5,
    back_row = 6,
    middle_row = 7,
    cross = 8,
    own_row = 9,
};
CursorKind BtlAtkRangeTyepGet(GameLib& app);

/// Whether the cursor for this range starts on the first area of a large enemy instead of its
/// middle. This is the case for ranges that cover whole rows.
bool IsTargetAreaTate(GameLib& app, int range);
/// Whether the command that is being prepared restores HP.
bool is_healing_command(const GameLib& app);
/// Whether the command hits a whole side or all battlers.
bool IsBtlAtkRangeTypeZen(GameLib& app);

/// Whether a target is selected. With a mouse or touchscreen, the first tap selects a target,
/// which then has a frame, and the second tap confirms it. So nothing is selected before the first
/// tap. If the player has already tapped an enemy while the command menu was open, that counts as
/// the first tap.
bool is_target_selected(const GameLib& app);
void set_target_selected(GameLib& app, bool is_selected);

/// Whether the party can call another companion. It can have two at the same time.
bool has_room_for_companion(const GameLib& app);

/// Puts the cursor on an initial target, and lists all battlers that the range covers from there.
void BtlFastTargetSet(GameLib& app, BattleSide side, int range);
/// Like `BtlFastTargetSet`, but uses the range of the command that is being prepared.
void BtlFastTargetSet_2(GameLib& app, BattleSide side);

/// Returns the area that stands for all areas that the chosen skill covers when it is aimed at
/// `area`. For a skill that covers a row, for example, this is the first area of the row.
int BtlSkillTargetChk(const GameLib& app, BattleArea area);
/// For skills that cover fixed areas: whether the cursor is on one of them. If not, moves it there.
bool IsBtlAtkAreaKoteiType(GameLib& app);

/// Returns the enemy on which the cursor starts next time: the last one targeted, or else the first
/// one in the order of areas.
BattlerIndex initial_enemy_target(const GameLib& app);
/// Remembers the enemy that the party has targeted, for `initial_enemy_target`.
void remember_target(GameLib& app, BattlerIndex enemy, BattleArea area);
void forget_target(GameLib& app);
/// Forgets the remembered target if it is this enemy.
void forget_target(GameLib& app, BattlerIndex enemy);

}  // namespace seirinki
