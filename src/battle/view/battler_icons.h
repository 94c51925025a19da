#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Returns how many states a battler has, including those without an icon, such as a changed MDEF.
int state_count(const GameLib& app, int idx);
/// Returns how many icons are drawn for a battler's states.
int icon_count(const GameLib& app, int idx);
/// Draws the states of a battler as icons: changed stats, resistances, ailments with the number of
/// turns that they last, and others. If there isn't enough room for all icons, they are shown
/// alternately.
void BtlChangeStatusDraw(GameLib& app, int idx, int x, int y);

/// Returns the image of an enemy in the turn order, which is the number of a pattern in `foes_ptn`.
/// There is one for each colour variant of each kind of enemy.
int enemy_face_pattern(const GameLib& app, int idx);
inline constexpr int kEnemyFaceTexture = 107;  ///< texture slot of the sheet with these images

/// Returns by how many steps a battler's stat is raised or lowered. `stat` is a `Stat`.
int GetBtlStatUpdownRank(const GameLib& app, int idx, int stat);

/// Returns the position of icon `index` of `count`. A party member's icons are in a row of five.
/// An enemy's icons are in centred rows of three, each row above the previous one.
Vec2 GetStatusIconPos(const GameLib& app, int idx, int x, int y, int count, int index);

}  // namespace seirinki
