#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Coloured lights of a field map, and walls that stop them. Torches and crystals bring their own
/// light, wherever they are carried. With the quality option at low no colours are shown, but the
/// darkness gives way all the same.
namespace MapLightCtrl {

/// A place of the map in dots. `type` 0 is a wall, 1 to 6 are lights in its middle, and a
/// `kDepth` is a pit, whose dark they don't tint; others are ignored.
struct Spot {
    static constexpr int kDepth = 255;
    int type = 0;
    int x = 0, y = 0, w = 0, h = 0;
    bool breathes = false;  ///< as crystals do, where flames flicker
};
void Create(GameLib& app, const Spot& spot);
void Clear(GameLib& app);  ///< when another map comes
bool IsActive(const GameLib& app);

/// Draws the lights over the map; call it when the map's layers are drawn. `scroll` is the map dot
/// in the screen's upper left corner; lights outside of `limits`, the part of the map that can be
/// seen, stay dark.
void Draw(GameLib& app, Vec2 scroll, const Spot& limits);
/// Covers a part of the map with a colour that gives way around the lights. Before `Draw`.
void DrawDarkness(GameLib& app, Vec2 scroll, const Spot& limits, const Spot& covered,
                  Colour colour);

}  // namespace MapLightCtrl
}  // namespace seirinki
