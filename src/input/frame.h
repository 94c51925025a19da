#pragma once

namespace seirinki {
struct GameLib;

// The input steps of an engine pass. Fingers and buttons of this pass act on the keys that the pass
// before has drawn.

/// Reads the devices and computes the key masks. `repeated_pass` is set for all but the first pass
/// of a displayed frame: fingers and buttons aren't read again then. `walks` is set while the party
/// can walk: only then does the stick also give diagonal directions.
void input_before_drawing(GameLib& app, float seconds, bool repeated_pass, bool walks);

/// Called before drawing: from here on everything that can be touched registers its keys anew.
void input_drawing_starts(GameLib& app);

/// Called after drawing: removes the keys and drag areas that were not drawn again.
void input_after_drawing(GameLib& app);

}  // namespace seirinki
