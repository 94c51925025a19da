#pragma once

namespace seirinki {
struct GameLib;

/// Draws the numbers and marks of all requests that are being shown, see `run_damage_requests`.
void BtlDamageDraw(GameLib& app);

/// How high a number hops over its place at a moment of its time, from 0 to 1: once high, once low.
float BezieDamageMoveGet(float moment);

}  // namespace seirinki
