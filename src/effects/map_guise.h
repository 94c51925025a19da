#pragma once

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Parts of a map that don't look like what they are. All places are in cells.
namespace MapGuise {

struct Guise {
    enum Kind { hidden, secret, bobs } kind;
    MapLightCtrl::Spot cells;
    int like_x = 0, like_y = 0;  ///< the upper left cell of what a secret way looks like
    int flag = 0;                ///< the saved byte with which things go
};

void add(GameLib& app, const Guise& guise);
void clear(GameLib& app);  ///< when another map comes

/// What is to be drawn in place of a cell.
struct Seen {
    int x, y;            ///< the cell that it looks like
    bool things = true;  ///< whether what stands there is to be seen
    float lower = 0;     ///< dots by which that has sunk
};
/// Whether this map has any: others needn't ask for each cell.
bool any(const GameLib& app);
Seen seen(const GameLib& app, int x, int y);

}  // namespace MapGuise
}  // namespace seirinki
