#pragma once

namespace seirinki {
struct GameLib;

// How battlers stand when something has happened to them.

/// A member who suffers or has little HP left stands bent, any other upright.
void BtlChrStatusMotionChk(GameLib& app, int idx);
/// The motion of a blow.
void play_attack(GameLib& app, int idx);
/// A member flinches.
void play_hurt(GameLib& app, int idx);
/// Turns a battler that was turned round back to its enemies.
void turn_forward(GameLib& app, int idx);

}  // namespace seirinki
