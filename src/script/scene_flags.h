#pragma once

#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

/// Flags that a map's script sets permanently, for example for events that the player has seen and
/// for people who have left. Each map has 384 flags, which `bake` assigns to the names in its
/// script. The flags of all maps form one long list. The save stores the first 160 flags of this
/// list apart from the rest, because other values, such as the party's names, are stored between
/// them.
inline constexpr SavedList first_scene_flags = saved::bits16(9960, 10);
inline constexpr SavedList scene_flags = saved::bits16(10170, 830);

/// Number of the scene whose characters are on the map, 0 = none.
inline constexpr SavedValue scene_cast_id = saved::map_visit_values[14];

/// Returns one of the current map's flags. It is in one of the two parts of the list.
inline SavedValue scene_flag(const GameLib& app, int flag) {
    constexpr int kFlagsPerMap = 384;
    const int index = get(app, saved::map) * kFlagsPerMap + flag;
    const int first_part = first_scene_flags.count;
    return index < first_part ? first_scene_flags[index] : scene_flags[index - first_part];
}

}  // namespace seirinki
