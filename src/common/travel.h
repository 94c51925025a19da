#pragma once

#include <cstdint>

#include "common/numbers.h"
#include "data/engine/spot.h"

namespace seirinki {
struct GameLib;

/// How the party enters a map. With `quietly` and `by_name`, it walks one step into the map. With
/// the two `standing` forms, it appears without walking. The forms with `by_name` also show the
/// name of the place.
enum class Entry : std::int8_t { quietly = 1, standing = 2, by_name = 3, standing_by_name = 4 };

/// Values of `place::map_change_request`, which scripts and warps set to make the field leave the
/// map.
namespace map_request {
enum : int {
    none = 0,
    title = 1,
    load_again = 2,
    held = 3,  ///< the screen stays black until the scripts continue
    other_map = 6,
    cleared = 7,
    held_soon = 8,
    ending = 10,
    other_ending = 12,
};
}  // namespace map_request

/// Sets the position at which the party next enters a map, in pixels.
void arrive_at(GameLib& app, Spot dots, int facing, Entry entry);

/// Makes the party leave for a cell of another map in the next frame of the field.
void travel_to(GameLib& app, MapNo map, Spot cell, int facing, Entry entry = Entry::standing);
/// Makes the party leave for a position in pixels. `code` contains the map and its part in one
/// number, as in scripts: map x 4 + part.
void travel_to_code(GameLib& app, int code, Spot dots, int facing, Entry entry);

}  // namespace seirinki
