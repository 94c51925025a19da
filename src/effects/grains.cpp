/*
 * Computes the particle pictures from formulas and lays them side by side in one strip, in the
 * order of the enum Grain. draw_grains asks solid() for the opacity of each pixel, and place_of
 * finds a picture again by the same order, so kGrains must match the enum.
 */
#include "effects/grains.h"

#include <algorithm>
#include <cmath>

namespace seirinki {
namespace {

constexpr int kSize = 64;

// Rises from 0 at an outline to 1 at `width` inside it; a negative edge lies outside and gives 0.
float soft(float edge, float width) { return std::clamp(edge / width, 0.0f, 1.0f); }

/// How solid a grain is at a place from (-1, -1) to (1, 1).
float solid(Grain grain, rt::Vec2 p) {
    const float r = glm::length(p);
    switch (grain) {
        case Grain::glow:
            return std::pow(std::max(1 - r, 0.0f), 1.7f);
        case Grain::star: {
            // On the axes the product is 0 and the ray is full; at (0.5, 0.5) it is only 0.05 /
            // 1.3.
            const float rays = 0.05f / (std::abs(p.x * p.y) * 5 + 0.05f);
            return soft(1 - r, 0.7f) * std::max(rays, soft(0.5f - r, 0.35f));
        }
        case Grain::ring:
            // Strongest at a radius of 0.78, gone at 0.62 and 0.94.
            return soft(0.16f - std::abs(r - 0.78f), 0.16f);
        case Grain::smoke: {
            // Moves the outline in or out by up to 0.12, so the puff isn't round.
            const float lumps = 0.12f * std::sin(p.x * 7 + 1) * std::cos(p.y * 8);
            return soft(0.8f + lumps - r, 0.5f) * 0.8f;
        }
        case Grain::slash: {  // what a circle leaves of a larger one
            const float inner = glm::length(p - rt::Vec2(0, -0.42f)) - 0.95f;
            return soft(0.92f - r, 0.12f) * soft(inner, 0.2f);
        }
        case Grain::drop:
            return soft(1 - std::hypot(p.x * 3.2f, p.y), 0.35f);
        case Grain::ray:
            return std::exp(-p.x * p.x * 60) * soft(1 - std::abs(p.y), 0.8f);
        case Grain::leaf:
            // The half width shrinks from 0.5 in the middle to 0 at both tips.
            return soft(0.5f - std::abs(p.x) - 0.5f * p.y * p.y, 0.1f);
        case Grain::stone:
            return soft(0.75f - std::max(std::abs(p.x * 0.9f + p.y * 0.3f),
                                         std::abs(p.y * 0.9f - p.x * 0.2f)),
                        0.08f);
    }
    return 0;
}

}  // namespace

rt::Image draw_grains() {
    rt::Image image(kSize * kGrains, kSize);
    for (int i = 0; i < kGrains; ++i) {
        for (int y = 0; y < kSize; ++y) {
            for (int x = 0; x < kSize; ++x) {
                // Samples pixel centres and flips y, since row 0 is the top: it gives 63.5 / 32 -
                // 1 = 0.98.
                const rt::Vec2 place = rt::Vec2(x + 0.5f, kSize - y - 0.5f) * (2.0f / kSize) - 1.0f;
                // The factor pushes the border pixels out to 1.04, where each grain is
                // transparent, so neighbours in the strip don't run into each other.
                const float alpha = solid(static_cast<Grain>(i), place * 1.06f);
                image.at(i * kSize + x, y) = {255, 255, 255,
                                              static_cast<std::uint8_t>(alpha * 255)};
            }
        }
    }
    return image;
}

rt::Rect place_of(Grain grain) {
    return {static_cast<float>(grain) / kGrains, 0, 1.0f / kGrains, 1};
}

}  // namespace seirinki
