#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// How many states a battler has, including those without an icon, such as a changed MDEF.
int count_icons(const GameLib& app, int idx);
/// How many icons a battler's states need room for.
int drawn_icons(const GameLib& app, int idx);
/// Draws the states of a battler as icons: changed stats, resistances, ailments with the turns they
/// last, and others. Icons that don't all fit are shown alternately.
void BtlChangeStatusDraw(GameLib& app, int idx, int x, int y);

/// The picture of an enemy in the turn order: the number of a pattern in `foes_ptn`, which has one
/// for each colouring of each kind of enemy.
int enemy_face(const GameLib& app, int idx);
inline constexpr int kEnemyFaces = 107;  ///< texture slot of the sheet with these pictures

/// How far a value of a battler is raised or lowered, in steps. `stat` is 2 ATK, 3 DEF, 4 MND,
/// 5 MDEF, others AGL.
int GetBtlStatUpdownRank(const GameLib& app, int idx, int stat);

/// Where icon `number` of `count` is drawn. A party member's icons stand in a row of five, an
/// enemy's in centred rows of three, each above the one before.
Vec2 GetStatusIconPos(const GameLib& app, int idx, int x, int y, int count, int number);

}  // namespace seirinki
