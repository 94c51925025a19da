#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// The small map in the corner of the screen: the surroundings of the party, or the whole area. It
// marks exits, people who have something to say (or the doors behind which they are) and, while an
// item reveals them, treasure boxes.

/// The largest size of the mini map, the only one that shows the whole area. It depends on an
/// option.
int largest_mini_map(const GameLib& app);

/// Draws the mini map for the current view and lets it be tapped. Returns whether there was
/// anything to draw.
bool mini_map_draw(GameLib& app);

/// Draws the mini map over the field, unless a menu, a shop or an event is open. It stays for two
/// more frames when one of these opens.
void draw_field_mini_map(GameLib& app);

/// Sets the party's mark on the world map: to a place or, with 999, to the place where the party
/// is.
void set_map_pos(GameLib& app, PlaceNo place);

}  // namespace seirinki
