#pragma once

#include <string_view>

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The tint and the weather of a map. A tint depends on the land and the time of day. Each of them
/// is valid for a part of the map; the picture shows the last one added that contains the middle of
/// the view. They change gradually while the party walks from one into the next, and at once when
/// it goes through a door.
namespace MapAir {

/// Numbered as in map files. `none` keeps the weather of the whole map out of a part of it.
enum class Weather { none, rain, snow, ash, leaves, petals, dust, embers, motes, bubbles, mist };
/// Their names in the text files of maps.
inline constexpr std::string_view kWeathers[]{"none",   "rain",    "snow", "ash",
                                              "leaves", "petals",  "dust", "embers",
                                              "motes",  "bubbles", "mist"};

/// Adds a tint to a part of the map, in dots. An `adding` tint brightens the picture.
void add_tint(GameLib& app, const MapLightCtrl::Spot& where, Colour colour, bool adding);
void add_weather(GameLib& app, const MapLightCtrl::Spot& where, Weather weather);
/// Sets how dark the picture's edges are in a part of the map. `row` is a row of `vignetteDataTbl`
/// in map_look.cpp.
void add_edges(GameLib& app, const MapLightCtrl::Spot& where, int row);
int edges_now(const GameLib& app);
void clear(GameLib& app);   ///< before another map
void change(GameLib& app);  ///< before others for the same map, which come gradually
Weather weather_at(const GameLib& app, int x, int y);
Weather weather_now(const GameLib& app);  ///< the weather that was shown last

struct Tint {
    Colour colour{0, 0, 0, 0};
    bool adding = false;
};
Tint tint_at(const GameLib& app, int x, int y);
/// Moves tint and weather on by a frame and returns the tint. `seen` is the visible part of the
/// map.
Tint step(GameLib& app, const MapLightCtrl::Spot& seen);
/// Draws whatever falls or floats in this weather, such as rain; `scroll` is the map dot in the
/// screen's upper left corner.
void draw_weather(GameLib& app, Vec2 scroll);

/// With the highest quality, draws light that falls in from the upper left, and shade in the
/// opposite corner. `dark` places only get the shade.
void draw_rich_light(GameLib& app, bool dark);

}  // namespace MapAir
}  // namespace seirinki
