#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// How much holds for a battler, also what has no icon, such as a changed MDEF.
int count_icons(const GameLib& app, int idx);
/// How many icons tell of it: as many need room.
int drawn_icons(const GameLib& app, int idx);
/// Draws what holds for a battler as icons: changed values, resistances, ailments with the turns
/// they last, and other states. What doesn't fit at once comes in turns.
void BtlChangeStatusDraw(GameLib& app, int idx, int x, int y);

/// An enemy's face in the order of turns: a pattern of `foes_ptn`, which has one for each look of a
/// kind, drawn in the colours of its figure.
int enemy_face(const GameLib& app, int idx);
inline constexpr int kEnemyFaces = 107;  ///< texture slot of their sheet in a fight

/// How far a value of a battler is raised or lowered, in steps. `stat` is 2 ATK, 3 DEF, 4 MND,
/// 5 MDEF, others AGL.
int GetBtlStatUpdownRank(const GameLib& app, int idx, int stat);

/// Where an icon is drawn: the party's in a row of five, enemies' in rows of three that grow
/// upwards, each in the middle.
Vec2 GetStatusIconPos(const GameLib& app, int idx, int x, int y, int count, int number);

}  // namespace seirinki
