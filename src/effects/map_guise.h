#pragma once

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Parts of a map that aren't drawn as the map's layers define them: hidden objects, secret
/// passages, and objects that bob on water. All positions are in cells.
namespace MapGuise {

struct Guise {
    enum Kind { hidden, secret, bobs } kind;
    MapLightCtrl::Spot cells;
    /// Upper left cell of the area that a secret passage is disguised as.
    int like_x = 0, like_y = 0;
    int flag = 0;  ///< the byte in the save that hides the objects in `cells` when it is set
};

void add(GameLib& app, const Guise& guise);
void clear(GameLib& app);  ///< call before loading another map

/// What to draw for a cell.
struct Seen {
    int x, y;            ///< the cell to draw instead
    bool things = true;  ///< whether to draw the objects in the cell
    float lower = 0;     ///< pixels to move these objects down
};
/// Whether any part of this map is drawn differently from the map's layers. If not, `seen` doesn't
/// need to be called for each cell.
bool any(const GameLib& app);
Seen seen(const GameLib& app, int x, int y);

}  // namespace MapGuise
}  // namespace seirinki
