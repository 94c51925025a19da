#pragma once

#include <string_view>

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// What lies in the air over a map: a tint of its land and time of day, and the weather. Each holds
/// for a part of the map, the last one that the middle of the view is in. They change softly when
/// the party walks from one into the next, and at once behind a door.
namespace MapAir {

/// As maps number them; `none` ends what holds for the whole map.
enum class Weather { none, rain, snow, ash, leaves, petals, dust, embers, motes, bubbles, mist };
/// As the texts of maps call them.
inline constexpr std::string_view kWeathers[]{"none",   "rain",    "snow", "ash",
                                              "leaves", "petals",  "dust", "embers",
                                              "motes",  "bubbles", "mist"};

/// Places in dots. An `adding` tint brightens.
void add_tint(GameLib& app, const MapLightCtrl::Spot& where, Colour colour, bool adding);
void add_weather(GameLib& app, const MapLightCtrl::Spot& where, Weather weather);
/// How dark the picture's edges are, by the rows of `map_look.cpp`.
void add_edges(GameLib& app, const MapLightCtrl::Spot& where, int row);
int edges_now(const GameLib& app);
void clear(GameLib& app);   ///< when another map comes
void change(GameLib& app);  ///< others follow for the same map; it turns to them softly
Weather weather_at(const GameLib& app, int x, int y);
Weather weather_now(const GameLib& app);  ///< that was last seen

struct Tint {
    Colour colour{0, 0, 0, 0};
    bool adding = false;
};
Tint tint_at(const GameLib& app, int x, int y);
/// Moves on by a frame and tells the tint. `seen` is the part of the map that can be seen.
Tint step(GameLib& app, const MapLightCtrl::Spot& seen);
/// Draws what falls and floats; `scroll` is the map dot in the screen's upper left corner.
void draw_weather(GameLib& app, Vec2 scroll);

/// With the highest quality light falls in from the upper left and leaves the far corner in shade.
/// Places that are `dark` have no sun.
void draw_rich_light(GameLib& app, bool dark);

}  // namespace MapAir
}  // namespace seirinki
