#pragma once

#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

/// Flags that a map's script sets permanently, for example for events that the player has seen and
/// for people who have left. Each map has 384 flags, which `bake` assigns to the names in its
/// script. The flags of all maps form one long list. The save stores the first 160 flags of this
/// list apart from the rest, because other values, such as the party's names, are stored between
/// them.
inline constexpr PlaceList first_scene_marks = place::bits16(9960, 10);
inline constexpr PlaceList scene_marks = place::bits16(10170, 830);

/// Number of the scene whose characters are on the map, 0 = none.
inline constexpr Place scene_people = place::map_visit[14];

inline Place scene_mark(const GameLib& app, int mark) {
    const int of_a_map = 384, number = get(app, place::map) * of_a_map + mark;
    const int first = first_scene_marks.count;
    return number < first ? first_scene_marks[number] : scene_marks[number - first];
}

}  // namespace seirinki
