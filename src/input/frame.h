#pragma once

namespace seirinki {
struct GameLib;

// The input steps of an engine pass, which is one run of the game's logic. A displayed frame can
// include several passes. Touches and buttons act on the keys that were drawn in the previous pass.

/// Reads the devices and computes the key masks. `is_repeated_pass` is set for all but the first
/// pass of a displayed frame; touches and buttons aren't read again then. `can_walk` is set while
/// the party can walk; only then can the stick give diagonal directions.
void update_input(GameLib& app, float seconds, bool is_repeated_pass, bool can_walk);

/// Call before drawing. Afterwards, all touchable elements register their keys again.
void begin_key_registration(GameLib& app);

/// Call after drawing. Removes the keys and drag areas that were not drawn again.
void end_key_registration(GameLib& app);

}  // namespace seirinki
