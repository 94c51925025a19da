#pragma once

#include <array>
#include <cstdint>

#include "state/engine_canvas.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Fills a rectangle in the current colour (`setColor`).
void fillRect(GameLib& app, float x, float y, float w, float h);

/// Fills a rectangle with the colour `argb` (0xAARRGGBB). Uses additive blending while `alpha_mode`
/// is 1. The rectangle (0, 0, 1136, 640) always fills the whole screen, even if the screen is wider
/// or higher.
void fillRectRGB(GameLib& app, int x, int y, int sx, int sy, std::uint32_t argb);
inline void fill_screen(GameLib& app, std::uint32_t argb) {
    fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight, argb);
}

/// Fills a rectangle with the colour `rgb` (0xRRGGBB) and an opacity from 0 to 255. Uses additive
/// blending if `blend` is 2.
void fillRect_halfRGB(GameLib& app, int x, int y, int w, int h, int rgb, int alpha, int blend = 0);

/// Fills a rectangle with a gradient from `rgb0` to `rgb1`. `vec`: 0 = top to bottom, other values
/// = left to right. Opacities are in percent. Uses additive blending while `alpha_mode` is 1. While
/// `alpha_mode` is 3, the gradient always runs from left to right.
void fillRectGradationRGB(GameLib& app, int x, int y, int sx, int sy, int rgb0, int rgb1,
                          int alpha0, int alpha1, int vec);

/// Colours at the corners: top left, top right, bottom right, bottom left.
using CornerColours = std::array<Colour, 4>;
void fillRect(GameLib& app, float x, float y, float w, float h, const CornerColours& colours,
              bool additive = false);

/// Values for `additive`.
inline constexpr bool kBlendNormally = false, kBlendAdditively = true;

/// Fills an arbitrary quad, without clipping.
void fill_quad(GameLib& app, const std::array<Vec2, 4>& at, const CornerColours& colours,
               bool additive);

/// Draws the outline of a rectangle, one pixel wide, in the current colour or in `col`.
void _drawRect(GameLib& app, int x, int y, int sx, int sy);
void drawRect(GameLib& app, float x, float y, float w, float h, const Colour& col);

/// Draws a line of thickness `h` between two points.
void drawLine(GameLib& app, float x0, float y0, float x1, float y1, const Colour& col, float h);

// Not called yet: the function below.

/// Fills a rectangle in the current colour (`setColor`). The rectangle (0, 0, 1136, 640) always
/// fills the whole screen, even if the screen is wider or higher.
void _fillRect(GameLib& app, int x, int y, int sx, int sy);

}  // namespace seirinki
