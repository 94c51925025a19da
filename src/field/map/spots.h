#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// What does something to those who come by, as files of maps number it.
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

/// Reads what a map has besides its layers: lights, rails, floors that travel, where one
/// falls, tints and weather.
void read_spots(GameLib& app, MapNo map);
/// Tints and weather of the map one is on, as the story stands by now: a night may be over. Behind
/// a closed screen its lamps go, too.
void read_air(GameLib& app);

}  // namespace seirinki
