#pragma once

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Parts of a map that are drawn differently from what the map's layers say: hidden things, secret
/// ways, and things that bob on water. All places are in cells.
namespace MapGuise {

struct Guise {
    enum Kind { hidden, secret, bobs } kind;
    MapLightCtrl::Spot cells;
    int like_x = 0, like_y = 0;  ///< the upper left cell of what a secret way looks like
    int flag = 0;                ///< the saved byte that hides the things here once it is set
};

void add(GameLib& app, const Guise& guise);
void clear(GameLib& app);  ///< before another map

/// What is to be drawn in place of a cell.
struct Seen {
    int x, y;            ///< the cell that it looks like
    bool things = true;  ///< whether the things in the cell are drawn
    float lower = 0;     ///< dots by which these things are drawn lower
};
/// Whether this map has such parts. If not, there is no need to call `seen` for each cell.
bool any(const GameLib& app);
Seen seen(const GameLib& app, int x, int y);

}  // namespace MapGuise
}  // namespace seirinki
