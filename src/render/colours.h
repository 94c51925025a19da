#pragma once

#include <cstdint>

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The colour 0xRRGGBB for the next fills and texts, opaque or with an opacity from 0 to 255. It
/// stays in `now_col` and `now_alpha`.
void setColor(GameLib& app, int col);
void setColor(GameLib& app, int col, int alpha);

/// Percentage by which every colour set from now on is dimmed; 100 for none.
void setColorPer(GameLib& app, int per);

/// 0xRRGGBB with an opacity from 0 to 1.
constexpr Colour colour_of(int rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
}

// Nobody calls these yet; each says what it is for.

/// 0xRRGGBB or 0xAARRGGBB as it has to be for a picture that works with linear light.
std::uint32_t GammaToLinear(std::uint32_t gammaColorHex);

}  // namespace seirinki
