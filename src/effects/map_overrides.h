#pragma once

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Parts of a map that aren't drawn as the map's layers define them: hidden objects, secret
/// passages, and objects that bob on water. All positions are in cells.
namespace MapOverrides {

struct Override {
    enum Kind { hidden, secret_passage, floating } kind;
    MapLightCtrl::Zone cells;
    /// Upper left cell of the area that a secret passage is disguised as.
    int source_x = 0, source_y = 0;
    int flag = 0;  ///< the byte in the save that hides the objects in `cells` when it is set
};

void add(GameLib& app, const Override& override_area);
void clear(GameLib& app);  ///< call before loading another map

/// What to draw for a cell.
struct DisplayedCell {
    int x, y;                    ///< the cell to draw instead
    bool has_objects = true;     ///< whether to draw the objects in the cell
    float objects_y_offset = 0;  ///< pixels to move these objects down
};
/// Whether any part of this map is drawn differently from the map's layers. If not,
/// `displayed_cell` doesn't need to be called for each cell.
bool has_overrides(const GameLib& app);
DisplayedCell displayed_cell(const GameLib& app, int x, int y);

}  // namespace MapOverrides
}  // namespace seirinki
