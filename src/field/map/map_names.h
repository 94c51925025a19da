#pragma once

#include <string>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Shows the name of a place for some seconds when the party enters it or another floor of it. The
// mini map is hidden meanwhile and comes back afterwards.

/// Shows and fades the name. Call it once a field frame, and after a map was loaded.
void map_name_ctrl(GameLib& app);
/// Draws the name over everything else.
void draw_map_name(GameLib& app);

/// Shows the name if place or floor differ from those that were shown last.
void map_name_chk(GameLib& app, PlaceNo place, int floor);
/// Call it after a scene has moved the party within the map. The name of the new floor isn't shown,
/// except when `place::map_name_delay` has scheduled it.
void map_name_idx2_reset(GameLib& app);
/// Removes the name from the screen.
void MapNameEffectClear(GameLib& app);
/// Ends the showing of a name and brings the mini map back.
void MapNameReset(GameLib& app);

/// Name of a place; some have one for each floor.
std::string GetPlaceName(const GameLib& app, PlaceNo place, int floor);
/// The floor on which a scroll area of a place lies; -1 if the place has only one floor.
int GetMapScrollStopKaisou(PlaceNo place, int area);
/// Stores the party's current floor in `place::floor`.
void map_savplace2_chk(GameLib& app);

}  // namespace seirinki
