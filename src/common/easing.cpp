#include "common/easing.h"

#include <algorithm>
#include <cmath>

namespace seirinki {
namespace {

constexpr float kHalfTurn = 3.1415927f;

float bounce_out(float u) {
    constexpr float kTotalLength = 2.75f;
    /// A part of the curve: a parabola with its lowest value in the middle. The first one is cut
    /// off on the left. The positions are in units of 1 / `kTotalLength`.
    struct Arc {
        float end;  ///< where the next arc begins, or 0 for the last arc
        float middle, lowest;
    };
    constexpr Arc kArcs[] = {
        {1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {0, 2.625f, 0.984375f}};
    const Arc* arc = kArcs;
    while (arc->end != 0 && u >= arc->end / kTotalLength) ++arc;
    const float v = u - arc->middle / kTotalLength;
    return kTotalLength * kTotalLength * v * v + arc->lowest;
}

/// Returns a point of the "ease in" form of a curve, which starts slowly and rises from 0 to 1. The
/// function `eased_fraction` mirrors it for the other forms.
float ease_in(const Curve& curve, float u, float overshoot) {
    switch (curve.shape) {
        case Curve::Shape::linear:
            return u;
        case Curve::Shape::power:
            return static_cast<float>(std::pow(u, curve.exponent));
        case Curve::Shape::sine:
            return 1 - std::cos(u * kHalfTurn / 2);
        case Curve::Shape::exponential:
            return u == 0 ? 0 : std::exp2(10 * (u - 1));
        case Curve::Shape::circle:
            return 1 - std::sqrt(1 - u * u);
        case Curve::Shape::elastic: {
            if (u == 0 || u == 1) return u;
            const float period = curve.side == Curve::Side::in_out ? 0.45f : 0.3f;
            return -std::exp2(10 * (u - 1)) *
                   std::sin((u - 1 - period / 4) * 2 * kHalfTurn / period);
        }
        case Curve::Shape::back:
            return u * u * ((overshoot + 1) * u - overshoot);
        case Curve::Shape::bounce:
            return 1 - bounce_out(1 - u);
    }
    return u;
}

float eased_fraction(const Curve& curve, float u, float overshoot) {
    switch (curve.side) {
        case Curve::Side::in:
            return ease_in(curve, u, overshoot);
        case Curve::Side::out:
            return 1 - ease_in(curve, 1 - u, overshoot);
        case Curve::Side::in_out:
            // Each half has half the height, so this factor is needed for the usual overshoot.
            overshoot *= 1.525f;
            return u < 0.5f ? ease_in(curve, 2 * u, overshoot) / 2
                            : 1 - ease_in(curve, 2 - 2 * u, overshoot) / 2;
    }
    return u;
}

}  // namespace

float Curve::operator()(float t, float total, float min, float max, float overshoot) const {
    if (t == total) return max;
    return min + (max - min) * eased_fraction(*this, t / total, overshoot);
}

Vec2 Curve::operator()(float t, float total, Vec2 min, Vec2 max, float overshoot) const {
    const bool is_supported = shape != Shape::elastic;  // see the header
    if (t == total || !is_supported) return max;
    return min + (max - min) * eased_fraction(*this, t / total, overshoot);
}

Vec3 EaseInOut(Vec3 start, Vec3 end, float count, float time) {
    const float r = std::min(count / time, 1.0f);
    const float soft = r * r * (3 - 2 * r);
    return start * (1 - soft) + end * soft;
}

}  // namespace seirinki
