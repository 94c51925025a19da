#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// The coordinate system is left-handed: x to the right, y up, z away from the viewer. Angles are in
// degrees.

namespace rt {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;  // its constructor takes w first: Quat(w, x, y, z)
using Mat4 = glm::mat4;

/// Red, green, blue and opacity, each from 0 to 1.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    friend constexpr bool operator==(const Colour&, const Colour&) = default;
    friend constexpr Colour operator*(const Colour& x, const Colour& y) {
        return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a};
    }
};

/// Converts 0xAARRGGBB to a colour.
constexpr Colour colour_of_argb(std::uint32_t argb) {
    const auto channel = [&](int shift) {
        return static_cast<float>(argb >> shift & 255u) / 255.0f;
    };
    return {channel(16), channel(8), channel(0), channel(24)};
}

constexpr Colour mix(const Colour& x, const Colour& y, float t) {
    return {x.r + (y.r - x.r) * t, x.g + (y.g - x.g) * t, x.b + (y.b - x.b) * t,
            x.a + (y.a - x.a) * t};
}

struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    friend constexpr bool operator==(const Rect&, const Rect&) = default;
    constexpr bool contains(Vec2 point) const {
        return point.x >= x && point.x < x + w && point.y >= y && point.y < y + h;
    }
};

/// Returns the rotation by `degrees.z` about z, then `degrees.x` about x, then `degrees.y` about y.
/// The axes are fixed; they don't rotate with the object.
Quat quat_of_euler(Vec3 degrees);
/// Returns the angles for which `quat_of_euler` gives this rotation.
Vec3 euler_of_quat(const Quat& rotation);
/// Normalised linear interpolation between two rotations, along the shorter arc.
Quat blend(const Quat& from, const Quat& to, float t);

}  // namespace rt
