#pragma once

#include <cstdint>

#include "common/number_types.h"
#include "data/engine/position.h"

namespace seirinki {
struct GameLib;

/// How the party enters a map. With `walk_in` and `walk_in_with_name`, it walks one step into the
/// map. With the two `appear` forms, it appears without walking. The forms with `walk_in_with_name`
/// also show the name of the place.
enum class MapEntry : std::int8_t {
    walk_in = 1,
    appear = 2,
    walk_in_with_name = 3,
    appear_with_name = 4
};

/// Values of `saved::map_change_request`, which scripts and warps set to make the field leave the
/// map.
namespace map_request {
enum : int {
    none = 0,
    title = 1,
    reload = 2,
    screen_held = 3,  ///< the screen stays black until the scripts continue
    other_map = 6,
    story_cleared = 7,
    screen_held_next_frame = 8,
    ending = 10,
    alternative_ending = 12,
};
}  // namespace map_request

/// Sets the position at which the party next enters a map, in pixels.
void set_arrival(GameLib& app, Position position, int facing, MapEntry entry);

/// Makes the party leave for a cell of another map in the next frame of the field.
void travel_to(GameLib& app, MapId map, Position cell, int facing,
               MapEntry entry = MapEntry::appear);
/// Makes the party leave for a position in pixels. `code` contains the map and its part in one
/// number, as in scripts: map x 4 + part.
void travel_to_map_code(GameLib& app, int code, Position position, int facing, MapEntry entry);

}  // namespace seirinki
