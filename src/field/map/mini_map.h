#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// The small map in the corner: the part around the party, or the whole area. It marks ways out,
// people with something to say, or the doors behind which they are, and while an item helps to see
// them, treasure boxes.

/// The mini map's last size, the only one that shows the whole area. An option sets it.
int largest_mini_map(const GameLib& app);

/// Draws it for the current view and lets it be touched. Whether there was anything to draw.
bool mini_map_draw(GameLib& app);

/// Draws it over a field that was just drawn, unless a menu, a shop or an event is there. It stays
/// for two frames more.
void draw_field_mini_map(GameLib& app);

/// Notes where on the world map the party is: at a place, or with 999 on the map it is on.
void set_map_pos(GameLib& app, PlaceNo place);

}  // namespace seirinki
