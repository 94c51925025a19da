#pragma once

#include <cstddef>

#include "runtime/math.h"

namespace seirinki {
struct GameLib;
}

/// Links widgets by their positions on the screen.
namespace seirinki::XdGUI::InputFocus {

/// The direction and the distance from one point to another. A point straight ahead counts as
/// nearer than a point to the side. `y` points down.
struct Bearing {
    enum Direction : std::size_t { right, down, left, up, directions };
    Direction direction;
    float distance;
};
Bearing SearchAngle(rt::Vec2 pos, rt::Vec2 target);

// Not called yet.

/// Links every widget of a layer, or of all layers with -1, to its nearest neighbour in each
/// direction. `isLoopH` and `isLoopV` make the focus wrap around at the ends of rows and columns.
void FocusAutoSetup(GameLib& app, int layer, bool isLoopH, bool isLoopV);
/// Links the widgets of a layer that have no neighbour above or below to the nearest widgets of
/// `upLayer` and `downLayer`.
void FocusLinkLayerUpDown(GameLib& app, int layer, int upLayer, int downLayer, bool isLoop);

}  // namespace seirinki::XdGUI::InputFocus
