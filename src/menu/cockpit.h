#pragma once

#include <span>

namespace seirinki {
struct GameLib;

/// Sets how the buttons over the field begin. They are shown at once while the party stands still;
/// while the player moves it, they stay hidden until it has stood still for a moment.
void cock_half_wait_init(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Finds an option and its value by a number that counts the values of all options one after the
/// other. `values` has the number of values of each option, `bytes` its place in the system record;
/// `selOpt` becomes that place less `first_byte`.
void selOpt_selOptNum_set(GameLib& app, int number, int first_byte, std::span<const int> values,
                          std::span<const int> bytes);
/// Whether the screen is much wider than the picture.
bool ScreenWidth1386verChk(const GameLib& app);

}  // namespace seirinki
