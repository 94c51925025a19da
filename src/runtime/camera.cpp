/*
 * Converts points between world space, a camera's viewport and the pixels of its whole image.
 * `view` and `projection` are computed anew on each call from the object's pose and the camera's
 * fields, and the other conversions build on them. Both directions use the distance along the
 * camera's z axis as z, so a projected point can be turned back into a world position.
 */
#include "runtime/camera.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/matrix_transform.hpp>

namespace rt {

Mat4 Camera::view() const {
    // The object's own scale is left out, so it doesn't change distances in camera space.
    const Mat4 transform = glm::translate(Mat4(1), object().world_position());
    return glm::inverse(transform * glm::mat4_cast(object().world_rotation()));
}

Mat4 Camera::projection() const {
    const Vec2 pixels = viewport_size();
    const float aspect = pixels.y > 0 ? pixels.x / pixels.y : 1;
    if (!orthographic) return glm::perspectiveLH_NO(glm::radians(field_of_view), aspect, near, far);
    return glm::orthoLH_NO(-size * aspect, size * aspect, -size, size, near, far);
}

Vec2 Camera::target_size() const {
    return target ? Vec2(target->width(), target->height()) : scene().framebuffer_size;
}

Vec2 Camera::viewport_size() const { return Vec2(viewport.w, viewport.h) * target_size(); }

Vec3 Camera::to_viewport(const Vec3& world) const {
    const Vec4 view_point = view() * Vec4(world, 1);
    const Vec4 clip = projection() * view_point;
    const float w = clip.w == 0 ? 1 : clip.w;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, view_point.z};
}

Vec3 Camera::to_screen(const Vec3& world) const {
    const Vec3 point = to_viewport(world);
    const Vec2 target_pixels = target_size();
    return {(viewport.x + point.x * viewport.w) * target_pixels.x,
            (viewport.y + point.y * viewport.h) * target_pixels.y, point.z};
}

Vec3 Camera::viewport_to_world(const Vec3& point) const {
    const Vec4 centre = projection() * Vec4(0, 0, point.z, 1);  // only used for the depth
    const Vec3 normalised(point.x * 2 - 1, point.y * 2 - 1, centre.z / centre.w);  // from -1 to 1
    // Multiplying by `centre.w` reverses the division by w in `to_viewport`. In perspective at
    // distance 10, w is 10, so x = 0.75 becomes 0.5 and then 5 in clip space.
    const Vec4 view_point = glm::inverse(projection()) * Vec4(normalised * centre.w, centre.w);
    return Vec3(glm::inverse(view()) * Vec4(Vec3(view_point), 1));
}

Vec3 Camera::screen_to_world(const Vec3& point) const {
    const Vec2 target_pixels = target_size();
    return viewport_to_world({(point.x / target_pixels.x - viewport.x) / viewport.w,
                              (point.y / target_pixels.y - viewport.y) / viewport.h, point.z});
}

}  // namespace rt
