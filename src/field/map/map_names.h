#pragma once

#include <string>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Who enters a place, or another floor of it, reads its name for some seconds. The mini map makes
// room for it and comes back afterwards.

/// Once a field frame, and when a map was loaded.
void map_name_ctrl(GameLib& app);
/// Draws the name over everything else.
void draw_map_name(GameLib& app);

/// Shows the name if place or floor are not those that were shown last.
void map_name_chk(GameLib& app, PlaceNo place, int floor);
/// After a move to another part of the map.
void map_name_idx2_reset(GameLib& app);
/// Takes the name away; a reset also brings the mini map back.
void MapNameEffectClear(GameLib& app);
void MapNameReset(GameLib& app);

/// Name of a place; some have one for each floor.
std::string GetPlaceName(const GameLib& app, PlaceNo place, int floor);
/// The floor of a place that a scroll area belongs to; -1 when the place has but one.
int GetMapScrollStopKaisou(PlaceNo place, int area);
/// Notes the floor on which the party is.
void map_savplace2_chk(GameLib& app);

}  // namespace seirinki
