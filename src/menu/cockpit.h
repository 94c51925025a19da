#pragma once

#include <span>

namespace seirinki {
struct GameLib;

/// Sets the initial visibility of the buttons over the field. If the party is standing still, they
/// are visible at once. If the player is moving it, they stay hidden until it has stood still for a
/// moment.
void cock_half_wait_init(GameLib& app);

// Not called yet: all functions below.

/// Selects an option and one of its values by a single number, which counts the values of all
/// options: first those of option 0, then those of option 1, and so on. `values` has the number of
/// values of each option, `bytes` the position of each option in the record that all saves share.
/// Sets `selOpt` to that position minus `first_byte`.
void selOpt_selOptNum_set(GameLib& app, int number, int first_byte, std::span<const int> values,
                          std::span<const int> bytes);
/// Whether the screen is more than 125 pixels wider than the game's picture on each side.
bool ScreenWidth1386verChk(const GameLib& app);

}  // namespace seirinki
