#pragma once

#include <string_view>

#include "effects/map_lights.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The tint and the weather of a map. The tint depends on the landscape and the time of day. Each
/// tint and weather applies to a part of the map. If several parts contain the centre of the view,
/// the one that was added last is used. Changes are gradual while the party walks, and immediate
/// when it goes through a door.
namespace MapAtmosphere {

/// Numbered as in map files. `none` is for parts without weather on a map that otherwise has some.
enum class Weather { none, rain, snow, ash, leaves, petals, dust, embers, motes, bubbles, mist };
/// The names of the weather types in the text files of maps.
inline constexpr std::string_view kWeatherNames[]{"none",   "rain",    "snow", "ash",
                                                  "leaves", "petals",  "dust", "embers",
                                                  "motes",  "bubbles", "mist"};

/// Adds a tint to a part of the map. `area` is in pixels. If `is_additive` is true, the tint
/// brightens the image (additive blending).
void add_tint(GameLib& app, const MapLightCtrl::Zone& area, Colour colour, bool is_additive);
void add_weather(GameLib& app, const MapLightCtrl::Zone& area, Weather weather);
/// Sets the vignette (dark screen edges) for a part of the map. `row` is a row of `vignetteDataTbl`
/// in bloom.cpp.
void add_vignette(GameLib& app, const MapLightCtrl::Zone& area, int row);
int current_vignette(const GameLib& app);
void clear(GameLib& app);        ///< call before loading another map
void clear_areas(GameLib& app);  ///< call before adding new tints and weather for the same
                                 ///< map; they then appear gradually
Weather weather_at(const GameLib& app, int x, int y);
Weather current_weather(const GameLib& app);  ///< the weather that was shown last

struct Tint {
    Colour colour{0, 0, 0, 0};
    bool is_additive = false;
};
Tint tint_at(const GameLib& app, int x, int y);
/// Returns how much the current tint of the map or scene darkens the picture, from 0 to 1.
/// Brightening tints count as 0.
float tint_darkness(const GameLib& app);
/// Whether the centre of the view is in a building. Caves and some laboratories don't count.
bool is_in_building(const GameLib& app, const MapLightCtrl::Zone& view);
/// Advances the tint and the weather by one frame and returns the tint. `view` is the visible part
/// of the map.
Tint update(GameLib& app, const MapLightCtrl::Zone& view);
/// Draws the particles of the current weather, such as rain. `scroll` is the map position, in
/// pixels, at the upper left corner of the screen.
void draw_weather(GameLib& app, Vec2 scroll);

/// At the highest quality, draws sunlight from the upper left and shade in the opposite corner.
/// Buildings and dark places only get the shade.
void draw_sun_and_shade(GameLib& app, const MapLightCtrl::Zone& view);

}  // namespace MapAtmosphere
}  // namespace seirinki
