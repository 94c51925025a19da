#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Kinds of spots, as map files number them. A spot is a part of a map with a special effect, such
/// as a light, a moving floor or a tint.
namespace spot_kind {
enum Kind : int {
    light = 1,
    rail,
    floor,
    fall,
    tint,
    weather,
    hidden,
    secret,
    bobs,
    opening,
    edges,
    mirrors,
    soft
};
}

/// Reads the spots of a map: lights, rails, moving floors, places to fall through, tints, weather
/// and the rest.
void read_spots(GameLib& app, MapNo map);
/// Reads tints and weather of the current map again, since the story may have changed them: a night
/// may be over. While the screen is covered, this includes the lights.
void read_air(GameLib& app);

}  // namespace seirinki
