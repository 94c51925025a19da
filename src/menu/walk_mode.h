#pragma once

#include "state/save_layout.h"

namespace seirinki {

/// Values of `option_move_mode`: how the player makes the party walk. With the first two, the party
/// walks to a tapped place, either on a route around obstacles or straight ahead. With the others,
/// the player uses the on-screen pad.
namespace walk_mode {
enum : int { route = 0, straight = 1, pad = 2, large_pad = 3, small_pad = 4 };
}
inline constexpr int kFirstPadMode = walk_mode::pad;

inline bool taps_find_routes(const GameLib& app) {
    return get(app, saved::option_move_mode) == walk_mode::route;
}
inline bool taps_lead_straight(const GameLib& app) {
    return get(app, saved::option_move_mode) == walk_mode::straight;
}
inline bool uses_pad(const GameLib& app) {
    return get(app, saved::option_move_mode) >= kFirstPadMode;
}

/// Facts about the computer that the game detects at start-up, as bits; 0 in older records.
/// `core/boot_phases.cpp` defines further bits.
inline constexpr SavedValue kComputerFlags = saved::sys_byte(354);
inline constexpr int kFirstRunFlag = 8;  ///< set until the title menu opens for the first time
/// The on-screen pad is off until there is a touchscreen.
inline constexpr int kPadSuspendedFlag = 16;
/// The game turned the pad on because of a touchscreen.
inline constexpr int kPadAutoEnabledFlag = 32;

/// Switches between walking by taps and with the on-screen pad when the player presses the key for
/// it. Only works while the field menu shows that key.
void pad_chg_chk(GameLib& app);
/// Makes the player's choice of how to walk permanent: the game no longer changes it at start-up.
void make_walk_mode_permanent(GameLib& app);
/// Turns off the on-screen pad if the game turned it on by itself. Call when the player clicks on
/// the map, because such clicks do nothing while the pad is on.
void disable_auto_enabled_pad(GameLib& app);

}  // namespace seirinki
