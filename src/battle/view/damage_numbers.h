#pragma once

namespace seirinki {
struct GameLib;

/// Draws the numbers and marks of all requests that are being shown, see `run_damage_requests`.
void BtlDamageDraw(GameLib& app);

/// Shows the effect of a result that has no amount, such as a critical hit or a guard.
void show_mark(GameLib& app, int target, int kind);

/// Moves the digits of large numbers, which hop one after the other. Once a battle frame, after
/// `run_damage_requests`.
void move_digits(GameLib& app);

/// How many dots a number is above its place at a moment of its time, from 0 to 1. It hops twice,
/// first high and then low.
float BezieDamageMoveGet(float moment);

}  // namespace seirinki
