#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// The small map in the corner of the screen: the surroundings of the party, or the whole area. It
// marks exits, characters with something new to say (or the doors they are behind) and, while an
// item reveals them, treasure boxes.

/// Returns the largest size of the mini map, which depends on an option. Only this size shows the
/// whole area.
int max_mini_map_size(const GameLib& app);

/// Draws the mini map for the current view and registers it for taps. Returns whether anything was
/// drawn.
bool mini_map_draw(GameLib& app);

/// Draws the mini map over the field, unless a menu, a shop or an event is open. When a shop or an
/// event begins, it stays visible for two more frames.
void draw_field_mini_map(GameLib& app);

/// Moves the party's marker on the world map to a place, or to the party's current place if `place`
/// is 999.
void set_map_pos(GameLib& app, LocationId place);

}  // namespace seirinki
