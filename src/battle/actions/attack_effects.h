#pragma once

namespace seirinki {
struct GameLib;

/// Applies the effects of the attacker's equipment to a target that a normal attack has hurt:
/// ailments, delays, lowered values and more.
void BtlNormalAttackKoukaChk(GameLib& app, int attacker, int target);

/// Makes a battler flinch: it loses its next turn.
void HirumuSet(GameLib& app, int target, int wait);

/// Directions on the enemies' side of the field.
enum class Push : int { left = 1, right = 2, forward = 3, back = 4 };
/// Pushes an enemy by one area, if there is room for its whole size.
void BtlEmyPostionMove(GameLib& app, int idx, Push way);

/// Turns a battler round, so that it is hit in the back.
void turn_round(GameLib& app, int idx);

}  // namespace seirinki
