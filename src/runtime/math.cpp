/*
 * Converts between Euler angles and quaternions, and blends rotations. Both conversions assume the
 * same order, so they must change together.
 */
#include "runtime/math.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

namespace rt {

Quat quat_of_euler(Vec3 degrees) {
    const Vec3 half = glm::radians(degrees) * 0.5f;
    const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
    const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
    const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
    // The rightmost factor acts first: z, then x, then y.
    return y * x * z;
}

Vec3 euler_of_quat(const Quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Rounding can push the sine slightly past 1, where asin gives NaN.
    const float x = std::asin(std::clamp(-m[2][1], -1.0f, 1.0f));
    const bool is_vertical = std::abs(m[2][1]) > 0.99999f;
    if (is_vertical) {  // rotations around y and z are the same, so z is set to 0
        return glm::degrees(Vec3(x, std::atan2(-m[0][2], m[0][0]), 0));
    }
    return glm::degrees(Vec3(x, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}

Quat blend(const Quat& from, const Quat& to, float t) {
    // q and -q are the same rotation; a negative dot product marks the longer way round.
    const Quat nearer = glm::dot(from, to) < 0 ? -to : to;
    return glm::normalize(from * (1 - t) + nearer * t);
}

}  // namespace rt
