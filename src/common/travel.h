#pragma once

#include <cstdint>

#include "common/numbers.h"
#include "data/engine/spot.h"

namespace seirinki {
struct GameLib;

/// How the party comes into a map: it may take a step inwards, and the place's name may be shown.
enum class Entry : std::int8_t { quietly = 1, standing = 2, by_name = 3, standing_by_name = 4 };

/// What scripts and warps ask of the field (`place::map_change_request`).
namespace map_request {
enum : int {
    none = 0,
    title = 1,
    load_again = 2,
    held = 3,  ///< black until the scripts go on
    other_map = 6,
    cleared = 7,
    held_soon = 8,
    ending = 10,
    other_ending = 12,
};
}  // namespace map_request

/// Where the party stands when a map is next entered, in dots.
void arrive_at(GameLib& app, Spot dots, int facing, Entry entry);

/// Leaves for a cell of another map with the next frame of the field.
void travel_to(GameLib& app, MapNo map, Spot cell, int facing, Entry entry = Entry::standing);
/// The same to a place in dots; `code` is a map and its part in one number, as scripts have it.
void travel_to_code(GameLib& app, int code, Spot dots, int facing, Entry entry);

}  // namespace seirinki
