#pragma once

namespace seirinki {
struct GameLib;

// The poses and motions that show what has happened to battlers.

/// Sets the pose of a party member: bent if it has an ailment or less than a fifth of its HP, else
/// upright.
void BtlChrStatusMotionChk(GameLib& app, int idx);
/// Plays the motion of a normal attack.
void play_attack(GameLib& app, int idx);
/// Plays the motion of being hit, for party members only.
void play_hurt(GameLib& app, int idx);
/// Makes a battler that was turned round face its enemies again.
void turn_forward(GameLib& app, int idx);

}  // namespace seirinki
