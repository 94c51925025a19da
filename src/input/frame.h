#pragma once

namespace seirinki {
struct GameLib;

// The input steps of an engine pass. Fingers and buttons of this pass meet the keys that the pass
// before has drawn.

/// Reads the devices and makes the masks. A repeated pass of one displayed frame reads no fingers.
/// The stick goes askew only where one walks.
void input_before_drawing(GameLib& app, float seconds, bool repeated_pass, bool walks);

/// From here on everything that is drawn registers its keys anew.
void input_drawing_starts(GameLib& app);

/// Keys and places that were not drawn again are gone.
void input_after_drawing(GameLib& app);

}  // namespace seirinki
