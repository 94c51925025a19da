#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Coloured lights of a field map, and walls that stop them. Torches, crystals and fires are
/// characters of the map, and their light moves with them. At low quality, lights have no coloured
/// glow, but they still brighten the darkness around them.
namespace MapLightCtrl {

/// A part of the map, in pixels.
struct Zone {
    static constexpr int kWall = 0;   ///< blocks light
    static constexpr int kPit = 255;  ///< its darkness isn't tinted by lights
    int type = kWall;  ///< `kWall`, `kPit`, or 1 to 6 for a light in the centre; others are ignored
    int x = 0, y = 0, w = 0, h = 0;
    /// Whether the light pulses slowly like a crystal. Other lights flicker like flames.
    bool is_pulsing = false;
};
void Create(GameLib& app, const Zone& zone);
void Clear(GameLib& app);  ///< call before loading another map
bool IsActive(const GameLib& app);

/// Draws the lights over the map. Call after drawing the map's layers. `scroll` is the map
/// position, in pixels, at the upper left corner of the screen. `limits` is the visible part of the
/// map; lights that are too far away to shine into it are left out.
void Draw(GameLib& app, Vec2 scroll, const Zone& limits);
/// Covers a part of the map with a colour that is more transparent around the lights. Call before
/// `Draw`.
void DrawDarkness(GameLib& app, Vec2 scroll, const Zone& limits, const Zone& area, Colour colour);

}  // namespace MapLightCtrl
}  // namespace seirinki
