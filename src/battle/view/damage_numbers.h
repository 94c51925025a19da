#pragma once

namespace seirinki {
struct GameLib;

/// Draws the numbers and marks of all requests that are being shown, see `run_damage_requests`.
void BtlDamageDraw(GameLib& app);

/// The sign for something that has no amount, such as a miss.
void show_mark(GameLib& app, int target, int kind);

/// Once a battle frame, after `run_damage_requests`: the digits of large numbers hop one after the
/// other.
void move_digits(GameLib& app);

/// How high a number hops over its place at a moment of its time, from 0 to 1: once high, once low.
float BezieDamageMoveGet(float moment);

}  // namespace seirinki
