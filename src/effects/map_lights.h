#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Coloured lights of a field map, and walls that stop them. Torches, crystals and fires among the
/// map's characters bring their own light, wherever they are moved. With the quality option at low
/// the lights have no coloured glow, but they still clear the darkness around them.
namespace MapLightCtrl {

/// A part of the map, in dots. `type` 0 is a wall that stops light, 1 to 6 are lights in the middle
/// of the part, and `kDepth` is a pit whose darkness the lights don't tint. Other types are
/// ignored.
struct Spot {
    static constexpr int kDepth = 255;
    int type = 0;
    int x = 0, y = 0, w = 0, h = 0;
    /// Brightens and fades slowly like a crystal; other lights flicker like flames.
    bool breathes = false;
};
void Create(GameLib& app, const Spot& spot);
void Clear(GameLib& app);  ///< before another map
bool IsActive(const GameLib& app);

/// Draws the lights over the map; call it when the map's layers are drawn. `scroll` is the map dot
/// in the screen's upper left corner; lights outside of `limits`, the part of the map that can be
/// seen, stay dark.
void Draw(GameLib& app, Vec2 scroll, const Spot& limits);
/// Covers a part of the map with a colour that gives way around the lights. Call it before `Draw`.
void DrawDarkness(GameLib& app, Vec2 scroll, const Spot& limits, const Spot& covered,
                  Colour colour);

}  // namespace MapLightCtrl
}  // namespace seirinki
