#pragma once

namespace seirinki {
struct GameLib;

/// Draws the numbers and signs of all requests that are currently shown, see
/// `update_damage_requests`.
void BtlDamageDraw(GameLib& app);

/// Shows the effect of a result that has no amount, such as a critical hit or a guard.
void show_result_effect(GameLib& app, int target, int kind);

/// Moves the digits of large numbers, which bounce one after the other. Call once per battle frame,
/// after `update_damage_requests`.
void update_digits(GameLib& app);

/// Returns how many pixels a number is above its place at a point in its display time, from 0 to 1.
/// The number bounces twice, first high and then low.
float BezieDamageMoveGet(float progress);

}  // namespace seirinki
