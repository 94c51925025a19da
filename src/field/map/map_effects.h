#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Types of map effects, with their numbers in map files. Each is a part of a map with a special
/// effect, such as a light, a moving floor or a tint.
namespace map_effect_kind {
enum Kind : int {
    light = 1,
    rail,
    floor,
    fall,
    tint,
    weather,
    hidden,
    secret,
    floating,
    doorway,
    vignette,
    reflecting,
    soft
};
}

/// Sets up all effects of a map, such as lights, rails, moving floors, holes, tints and weather.
void set_up_map_effects(GameLib& app, MapId map);
/// Reloads the tints and weather of the current map, because the story may have changed them (for
/// example, at the end of a night). Also reloads the lights if the screen is covered.
void reload_tints_and_weather(GameLib& app);

}  // namespace seirinki
