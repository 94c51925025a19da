#pragma once

#include "state/save_map.h"

namespace seirinki {

/// From this value on, `option_move_mode` means that the player walks with the pad on the screen;
/// below it, by taps.
inline constexpr int kFirstPadMode = 2;

/// What the game has found out about the computer when it started, as bits; 0 in older records.
/// `core/boot_phases.cpp` has further bits.
inline constexpr Place kComputerFacts = place::sys_byte(354);
inline constexpr int kNewHere = 8;    ///< set until the title's menu opens for the first time
inline constexpr int kPadAway = 16;   ///< the pad on the screen is off until there is a touchscreen
inline constexpr int kPadGiven = 32;  ///< the game has turned the pad on, for the touchscreen

/// Switches between walking by taps and by the pad when the player presses the key for it, while
/// the field menu shows that key.
void pad_chg_chk(GameLib& app);
/// Keeps the way of walking that the player has chosen: the game no longer changes it when it
/// starts.
void keep_walk_mode(GameLib& app);
/// Called when the player clicks on the map. Turns off a pad that the game has turned on by itself,
/// because with a pad such clicks do nothing.
void lay_given_pad_aside(GameLib& app);

}  // namespace seirinki
