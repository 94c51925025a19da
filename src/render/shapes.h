#pragma once

#include <array>
#include <cstdint>

#include "state/engine_canvas.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Fills a rectangle in the current colour (`setColor`).
void fillRect(GameLib& app, float x, float y, float w, float h);

/// Fills a rectangle with 0xAARRGGBB, additively while `alpha_mode` is 1. The rectangle (0, 0,
/// 1136, 640) stands for the whole screen, however wide it is.
void fillRectRGB(GameLib& app, int x, int y, int sx, int sy, std::uint32_t argb);
inline void fill_screen(GameLib& app, std::uint32_t argb) {
    fillRectRGB(app, 0, 0, kPictureWidth, kPictureHeight, argb);
}

/// Fills a rectangle with 0xRRGGBB at an opacity from 0 to 255, additively when `blend` is 2.
void fillRect_halfRGB(GameLib& app, int x, int y, int w, int h, int rgb, int alpha, int blend);

/// Fills a rectangle with a gradient from `rgb0` to `rgb1`, downwards when `vec` is 0 and otherwise
/// to the right; opacities are percent. It is additive while `alpha_mode` is 1, and always runs to
/// the right while that is 3.
void fillRectGradationRGB(GameLib& app, int x, int y, int sx, int sy, int rgb0, int rgb1,
                          int alpha0, int alpha1, int vec);

/// Colours at the corners: top left, top right, bottom right, bottom left.
using Corners = std::array<Colour, 4>;
void fillRect(GameLib& app, float x, float y, float w, float h, const Corners& colours,
              bool additive = false);

/// Fills a quad whose corners may lie anywhere. It isn't clipped.
void fill_quad(GameLib& app, const std::array<Vec2, 4>& at, const Corners& colours, bool additive);

/// Draws the outline of a rectangle, one dot wide, in the current or a given colour.
void _drawRect(GameLib& app, int x, int y, int sx, int sy);
void drawRect(GameLib& app, float x, float y, float w, float h, const Colour& col);

/// Draws a line of thickness `h` between two points.
void drawLine(GameLib& app, float x0, float y0, float x1, float y1, const Colour& col, float h);

// Nobody calls these yet; each says what it is for.

/// Fills a rectangle in the current colour (`setColor`). Exactly (0, 0, 1136, 640) means the whole
/// screen, however wide it is.
void _fillRect(GameLib& app, int x, int y, int sx, int sy);

}  // namespace seirinki
