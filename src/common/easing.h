#pragma once

#include "state/types.h"

namespace seirinki {

/// An easing curve. `Easing::CubicOut(t, total, min, max)` returns the value at time `t` of a
/// change from `min` to `max` that takes `total`. The time isn't clamped: the curve continues
/// before 0 and after `total`.
struct Curve {
    enum class Shape { linear, power, sine, exponential, circle, elastic, back, bounce } shape;
    enum class Side { in, out, in_out } side = Side::in;
    int exponent = 1;

    /// `overshoot` only affects the back curves.
    float operator()(float t, float total, float min, float max, float overshoot = 1.70158f) const;
    /// Like the overload above, but for points. Elastic curves don't work for points: they return
    /// `max` from the start.
    Vec2 operator()(float t, float total, Vec2 min, Vec2 max, float overshoot = 1.70158f) const;
};

namespace Easing {

using enum Curve::Shape;
using enum Curve::Side;

inline constexpr Curve Linear{linear};
inline constexpr Curve QuadIn{power, in, 2}, QuadOut{power, out, 2}, QuadInOut{power, in_out, 2};
inline constexpr Curve CubicIn{power, in, 3}, CubicOut{power, out, 3}, CubicInOut{power, in_out, 3};
inline constexpr Curve QuartIn{power, in, 4}, QuartOut{power, out, 4}, QuartInOut{power, in_out, 4};
inline constexpr Curve QuintIn{power, in, 5}, QuintOut{power, out, 5}, QuintInOut{power, in_out, 5};
inline constexpr Curve SineIn{sine, in}, SineOut{sine, out}, SineInOut{sine, in_out};
inline constexpr Curve ExpIn{exponential, in}, ExpOut{exponential, out},
    ExpInOut{exponential, in_out};
inline constexpr Curve CircIn{circle, in}, CircOut{circle, out}, CircInOut{circle, in_out};
inline constexpr Curve ElasticIn{elastic, in}, ElasticOut{elastic, out},
    ElasticInOut{elastic, in_out};
inline constexpr Curve BackIn{back, in}, BackOut{back, out}, BackInOut{back, in_out};
inline constexpr Curve BounceIn{bounce, in}, BounceOut{bounce, out}, BounceInOut{bounce, in_out};

}  // namespace Easing

// Not called yet: the function below.

/// Returns the position at time `count` of a smooth movement from `start` to `end` that takes
/// `time`. Returns `end` after that time.
Vec3 EaseInOut(Vec3 start, Vec3 end, float count, float time);

}  // namespace seirinki
