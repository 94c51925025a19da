#pragma once

#include <cstdint>

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Sets the colour 0xRRGGBB for the next fills and texts, opaque or with an opacity from 0 to 255.
/// The values are also kept in `now_col` and `now_alpha`.
void setColor(GameLib& app, int col);
void setColor(GameLib& app, int col, int alpha);

/// Sets the brightness, in percent, of every colour that `setColor` sets from now on; 100 leaves
/// colours as they are.
void setColorPer(GameLib& app, int per);

/// Returns the colour 0xRRGGBB with an opacity from 0 to 1.
constexpr Colour colour_of(int rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
}

// Nobody calls these yet; each says what it is for.

/// Converts 0xRRGGBB or 0xAARRGGBB from gamma-encoded to linear values, for pictures that are
/// computed in linear light.
std::uint32_t GammaToLinear(std::uint32_t gammaColorHex);

}  // namespace seirinki
