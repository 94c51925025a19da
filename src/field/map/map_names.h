#pragma once

#include <string>

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Shows the name of a place for a few seconds when the party enters the place or changes floors in
// it. The mini map is hidden during that time.

/// Shows the name of the current place and fades it out. Call once per field frame, and after
/// loading a map.
void map_name_ctrl(GameLib& app);
/// Draws the name of the place over everything else.
void draw_map_name(GameLib& app);

/// Shows the name of a place if the place or floor has changed since a name was last shown.
void map_name_chk(GameLib& app, LocationId place, int floor);
/// Call after a scene has moved the party within the map. Prevents the name of the new floor from
/// being shown, unless `saved::map_name_delay` has scheduled it.
void map_name_idx2_reset(GameLib& app);
/// Removes the name of the place from the screen.
void MapNameEffectClear(GameLib& app);
/// Stops showing the name of the place and shows the mini map again.
void MapNameReset(GameLib& app);

/// Returns the name of a place. Some places have a different name for each floor.
std::string GetPlaceName(const GameLib& app, LocationId place, int floor);
/// Returns the floor that a scroll area of a place belongs to, or -1 if the place has only one
/// floor.
int GetMapScrollStopKaisou(LocationId place, int area);
/// Stores the party's current floor in `saved::floor`.
void map_savplace2_chk(GameLib& app);

}  // namespace seirinki
