#pragma once

#include "state/save_map.h"

namespace seirinki {

/// Ways of walking (`option_move_mode`) from here on use the pad on the screen.
inline constexpr int kFirstPadMode = 2;

/// What a start has found out about its computer, as bits; 0 in older records.
inline constexpr Place kComputerFacts = place::sys_byte(354);
inline constexpr int kNewHere = 8;    ///< until the title's menu opens for the first time
inline constexpr int kPadAway = 16;   ///< the pad on the screen waits for a touchscreen
inline constexpr int kPadGiven = 32;  ///< it came by itself, with the touchscreen

/// While the field menu shows the key for it, switches between walking by tap and by pad.
void pad_chg_chk(GameLib& app);
/// The player has chosen how to walk: no other start takes that back.
void keep_walk_mode(GameLib& app);
/// Somebody clicks on the map: a pad that nobody has chosen goes, for with it clicks mean nothing.
void lay_given_pad_aside(GameLib& app);

}  // namespace seirinki
