#pragma once

#include "state/save_layout.h"

namespace seirinki {

/// Values of `option_move_mode` from this one on mean that the player walks with the on-screen pad;
/// lower values mean walking by taps.
inline constexpr int kFirstPadMode = 2;

/// Facts about the computer that the game detects at start-up, as bits; 0 in older records.
/// `core/boot_phases.cpp` defines further bits.
inline constexpr SavedValue kComputerFlags = saved::sys_byte(354);
inline constexpr int kFirstRunFlag = 8;  ///< set until the title menu opens for the first time
inline constexpr int kPadSuspendedFlag =
    16;  ///< the on-screen pad is off until there is a touchscreen
inline constexpr int kPadAutoEnabledFlag =
    32;  ///< the game turned the pad on because of a touchscreen

/// Switches between walking by taps and with the on-screen pad when the player presses the key for
/// it. Only works while the field menu shows that key.
void pad_chg_chk(GameLib& app);
/// Makes the player's choice of how to walk permanent: the game no longer changes it at start-up.
void make_walk_mode_permanent(GameLib& app);
/// Turns off the on-screen pad if the game turned it on by itself. Call when the player clicks on
/// the map, because such clicks do nothing while the pad is on.
void disable_auto_enabled_pad(GameLib& app);

}  // namespace seirinki
