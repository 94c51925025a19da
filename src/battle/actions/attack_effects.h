#pragma once

namespace seirinki {
struct GameLib;

/// Applies the effects of the attacker's equipment to a target that was hurt by a normal attack:
/// ailments, delays, lowered stats and more.
void BtlNormalAttackKoukaChk(GameLib& app, int attacker, int target);

/// Makes a battler flinch, so that it loses its next turn.
void HirumuSet(GameLib& app, int target, int wait);

/// Directions in which an enemy can be pushed.
enum class PushDirection : int { left = 1, right = 2, forward = 3, back = 4 };
/// Pushes an enemy by one area if all areas that it would cover are free.
void BtlEmyPostionMove(GameLib& app, int idx, PushDirection direction);

/// Turns a battler around, so that attacks hit it from behind.
void turn_around(GameLib& app, int idx);

}  // namespace seirinki
