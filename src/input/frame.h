#pragma once

namespace seirinki {
struct GameLib;

// The input steps of an engine pass, which is one run of the game's logic. A displayed frame can
// include several passes. Touches and buttons act on the keys that were drawn in the previous pass.

/// Reads the devices and computes the key masks. `repeated_pass` is set for all but the first pass
/// of a displayed frame; touches and buttons aren't read again then. `walks` is set while the party
/// can walk; only then can the stick give diagonal directions.
void input_before_drawing(GameLib& app, float seconds, bool repeated_pass, bool walks);

/// Call before drawing. Afterwards, all touchable elements register their keys again.
void input_drawing_starts(GameLib& app);

/// Call after drawing. Removes the keys and drag areas that were not drawn again.
void input_after_drawing(GameLib& app);

}  // namespace seirinki
