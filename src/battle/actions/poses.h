#pragma once

namespace seirinki {
struct GameLib;

// Poses and animations that show the condition of battlers.

/// Sets the pose of a party member: bent over if it has an ailment or less than a fifth of its HP,
/// otherwise upright.
void BtlChrStatusMotionChk(GameLib& app, int idx);
/// Plays the normal attack animation.
void play_attack_animation(GameLib& app, int idx);
/// Only affects party members.
void play_party_damage_animation(GameLib& app, int idx);
/// Makes a battler that was turned around face its opponents again.
void face_opponents(GameLib& app, int idx);

}  // namespace seirinki
