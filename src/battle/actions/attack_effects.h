#pragma once

namespace seirinki {
struct GameLib;

/// What the attacker's equipment does to somebody whom a normal attack has hurt: ailments, delays,
/// lowered values and more.
void BtlNormalAttackKoukaChk(GameLib& app, int attacker, int target);

/// Lets a battler flinch: it loses its next turn.
void HirumuSet(GameLib& app, int target, int wait);

/// Ways on the enemies' side of the field.
enum class Push : int { left = 1, right = 2, forward = 3, back = 4 };
/// Pushes an enemy one area on, if there is room for all of it.
void BtlEmyPostionMove(GameLib& app, int idx, Push way);

/// Turns a battler round, so that it is hit in the back.
void turn_round(GameLib& app, int idx);

}  // namespace seirinki
