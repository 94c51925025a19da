#pragma once

#include <cstdint>

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Sets the colour (0xRRGGBB) for the following shapes and texts. `alpha` is the opacity from 0 to
/// 255; without it, the colour is opaque. The values are also stored in `now_col` and `now_alpha`.
void setColor(GameLib& app, int col);
void setColor(GameLib& app, int col, int alpha);

/// Sets the brightness, in percent, that later calls of `setColor` apply to their colour. 100 =
/// unchanged.
void setColorPer(GameLib& app, int per);

/// Converts 0xRRGGBB to a colour with an opacity from 0 to 1.
constexpr Colour colour_of(int rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
}

// Not called yet: the function below.

/// Converts 0xRRGGBB or 0xAARRGGBB from gamma-encoded to linear values, for rendering in linear
/// colour space.
std::uint32_t GammaToLinear(std::uint32_t gammaColorHex);

}  // namespace seirinki
