#pragma once

#include "runtime/math.h"

namespace seirinki {
struct GameLib;
}

/// Links widgets by where they are on the screen.
namespace seirinki::XdGUI::InputFocus {

/// In which of the four directions a place lies (0 right, 1 down, 2 left, 3 up; y down), and how
/// far. What lies along the direction counts as nearer than what lies beside it.
struct Bearing {
    int direction;
    float distance;
};
Bearing SearchAngle(rt::Vec2 pos, rt::Vec2 target);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// Gives every widget of a layer, or of all with -1, its nearest neighbours. The ends of rows and
/// columns can be joined.
void FocusAutoSetup(GameLib& app, int layer, bool isLoopH, bool isLoopV);
/// Leads from a layer up and down to two others, where a widget has no neighbour yet.
void FocusLinkLayerUpDown(GameLib& app, int layer, int upLayer, int downLayer, bool isLoop);

}  // namespace seirinki::XdGUI::InputFocus
