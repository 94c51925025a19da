/*
 * Answers questions about one piece of a mesh, so that a renderer can choose a cheaper way to draw
 * it. Material parameters are looked up with the overrides first, and the geometry tests run the
 * submesh's vertices through to_clip. The results depend on the current matrix: remove_perspective
 * may rewrite to_clip, after which has_perspective returns false and tests such as is_pixel_exact
 * can succeed.
 */
#include "runtime/graphics/draw_call.h"

#include <algorithm>
#include <cmath>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/shaders.h"

namespace rt {

const Parameters::Value* DrawCall::find_parameter(std::string_view name) const {
    const Parameters::Value* found = overrides.find(name);
    return found ? found : material.parameters.find(name);
}

Colour DrawCall::colour() const {
    return overrides.colour("_Color", material.parameters.colour("_Color"));
}

const Texture* DrawCall::texture() const {
    const Parameters::Value* found = find_parameter("_MainTex");
    // A parameter that holds something other than a texture is treated like a missing one.
    const auto* texture = found ? std::get_if<std::shared_ptr<Texture>>(found) : nullptr;
    return texture ? texture->get() : nullptr;
}

// The parameter colour and the vertex colours are tested one by one, not as a product, so two
// tints that would cancel out still fail.
bool DrawCall::all_colours_match(auto&& matches) const {
    if (!matches(colour())) return false;
    for (std::uint32_t i = 0; i < submesh.count; ++i) {
        if (!matches(vertex_at(i).colour)) return false;
    }
    return true;
}

bool DrawCall::is_untinted() const {
    return all_colours_match([](const Colour& c) { return c == Colour{}; });
}

bool DrawCall::has_opaque_tint() const {
    return all_colours_match([](const Colour& c) { return c.a == 1; });
}

bool DrawCall::can_switch_to_picture_shader(const Shader& shader) const {
    return !shader.effect_parameters.empty() &&
           std::ranges::all_of(shader.effect_parameters, [&](std::string_view name) {
               const Parameters::Value* found = find_parameter(name);
               const float* number = found ? std::get_if<float>(found) : nullptr;
               // An effect without a parameter counts as off. One whose parameter isn't a float
               // counts as on, because its value can't be compared with 0.
               return !found || (number && *number == 0);
           });
}

bool DrawCall::has_perspective() const {
    // Matrices are stored by column, so these are the factors by which x, y and z change the
    // clip-space w. If all are 0, each vertex has the same w and distance has no effect on size.
    return to_clip[0].w != 0 || to_clip[1].w != 0 || to_clip[2].w != 0;
}

bool DrawCall::is_axis_aligned() const {
    return to_clip[0].w == 0 && to_clip[1].w == 0 && to_clip[0].y == 0 && to_clip[1].x == 0;
}

bool DrawCall::fills_view() const {
    constexpr std::uint32_t kQuadIndices = 6;
    if (submesh.count != kQuadIndices || has_perspective() || !is_axis_aligned()) return false;
    // Starting at the centre of the view doesn't hide gaps: a rectangle from x = 0 to 1 leaves
    // low.x at 0 and fails the test below.
    Vec2 low(0), high(0);
    for (std::uint32_t i = 0; i < submesh.count; ++i) {
        const Vec2 point(to_clip * Vec4(vertex_at(i).position, 1));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    constexpr float kEdge = 0.9999f;  // the edges of the view are at -1 and 1
    return std::max(low.x, low.y) <= -kEdge && std::min(high.x, high.y) >= kEdge;
}

void DrawCall::remove_perspective(bool is_figure) {
    constexpr float kMaxDepthRange = 2e-4f, kMaxFigureDepthRange = 0.3f;
    // A rotation that moves the ends of a piece by fewer pixels than this isn't visible.
    const float max_shift = is_figure ? 3 : 0.01f;
    if (!has_perspective()) return;
    // A copy of where the piece's origin lands, needed because to_clip is divided below.
    const Vec4 pivot = to_clip[3];
    float nearest = pivot.w, farthest = pivot.w;
    Vec2 reach(0);
    for (std::uint32_t i = 0; i < submesh.count; ++i) {
        const Vec3& position = vertex_at(i).position;
        const float distance = (to_clip * Vec4(position, 1)).w;
        nearest = std::min(nearest, distance);
        farthest = std::max(farthest, distance);
        reach = glm::max(reach, glm::abs(Vec2(position)));
    }
    const float max_depth_range = is_figure ? kMaxFigureDepthRange : kMaxDepthRange;
    // Gives up if a point is level with or behind the camera, or if the depth varies too much.
    // With the nearest point at 10, a figure may extend 3 further, other pieces only 0.002.
    if (nearest <= 0 || farthest - nearest > nearest * max_depth_range) return;
    // Draws the whole piece as if it were at its average distance.
    to_clip /= (nearest + farthest) / 2;
    to_clip[0].w = to_clip[1].w = to_clip[2].w = 0;  // the distance no longer has an effect
    to_clip[3].w = 1;
    // Puts the origin back where perspective showed it, since it was divided by the average
    // distance and not its own. With x = 5, w = 10 and an average of 11, it would move from 0.5 to
    // about 0.45. pivot.w is positive here, because nearest starts from it.
    to_clip[3].x = pivot.x / pivot.w;
    to_clip[3].y = pivot.y / pivot.w;
    for (int axis = 0; axis < 2; ++axis) {
        const int other_axis = 1 - axis;
        // Removes tiny rotations, which move points on one axis sideways, along the other axis.
        float& skew = to_clip[axis][other_axis];
        // The view is 2 clip units wide and the piece extends by up to reach to both sides, so the
        // factors 2 and 1/2 cancel out. A skew of 0.002 with a reach of 1 and 1000 pixels gives 2
        // pixels, which is dropped for a figure but kept for other pieces.
        const float shift = std::abs(skew) * reach[axis] * view_size[other_axis];
        if (shift < max_shift) skew = 0;
    }
}

// Finds the corners by texture coordinates instead of positions, so the result also holds for
// rotated or mirrored pieces. The submesh must have at least one index.
DrawCall::Corners DrawCall::corners() const {
    const Vertex *low = &vertex_at(0), *high = low;
    for (std::uint32_t i = 1; i < submesh.count; ++i) {
        const Vertex& vertex = vertex_at(i);
        if (vertex.uv.x <= low->uv.x && vertex.uv.y <= low->uv.y) low = &vertex;
        if (vertex.uv.x >= high->uv.x && vertex.uv.y >= high->uv.y) high = &vertex;
    }
    Corners corners{.lower_left = low->position,
                    .lower_right = high->position,
                    .upper_left = low->position,
                    .low_uv = low->uv,
                    .high_uv = high->uv};
    for (std::uint32_t i = 0; i < submesh.count; ++i) {
        const Vertex& vertex = vertex_at(i);
        if (vertex.uv.x > low->uv.x && vertex.uv.y < high->uv.y)
            corners.lower_right = vertex.position;
        if (vertex.uv.x < high->uv.x && vertex.uv.y > low->uv.y)
            corners.upper_left = vertex.position;
    }
    return corners;
}

Rect DrawCall::visible_bounds() const {
    const Rect whole_view{0, 0, view_size.x, view_size.y};
    const auto [origin, lower_right, upper_left, low_uv, high_uv] = corners();
    const Vec2 size = high_uv - low_uv;
    const bool is_inside = low_uv.x >= 0 && low_uv.y >= 0 && high_uv.x <= 1 && high_uv.y <= 1;
    // Coordinates outside the image can't be matched to one area of it, and a size of 0 would
    // cause a division by zero below.
    if (!is_inside || size.x <= 0 || size.y <= 0) return whole_view;
    const Rect visible = gl::visible_bounds(*texture(), {low_uv.x, low_uv.y, size.x, size.y});
    Vec2 from = view_size, to(0);
    for (const Vec2 uv : {Vec2(visible.x, visible.y), Vec2(visible.x + visible.w, visible.y),
                          Vec2(visible.x, visible.y + visible.h),
                          Vec2(visible.x + visible.w, visible.y + visible.h)}) {
        // Position within the piece as a fraction: if its coordinates run from 0.5 to 1, then 0.75
        // is halfway along the side.
        const Vec2 at = (uv - low_uv) / size;
        const Vec3 position = origin + (lower_right - origin) * at.x + (upper_left - origin) * at.y;
        const Vec4 clip = to_clip * Vec4(position, 1);
        if (clip.w <= 0) return whole_view;  // the piece extends behind the camera
        const Vec2 pixel = (Vec2(clip) / clip.w + 1.0f) * view_size / 2.0f;
        from = glm::min(from, pixel);
        to = glm::max(to, pixel);
    }
    constexpr float kMargin = 2;
    // Rounds outwards, adds the margin and clips to the view. Pixels 10.4 to 20.2 become 8 to 23.
    from = glm::max(glm::floor(from) - kMargin, Vec2(0));
    to = glm::max(glm::min(glm::ceil(to) + kMargin, view_size), from);
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

bool DrawCall::is_pixel_exact(Vec2 size) const {
    if (has_perspective()) return false;
    constexpr float kTolerance = 0.01f;
    const auto is_whole = [](Vec2 v) {
        const Vec2 remainder = glm::abs(v - glm::round(v));
        return remainder.x < kTolerance && remainder.y < kTolerance;
    };
    Vec2 shift(0);
    for (std::uint32_t i = 0; i < submesh.count; ++i) {
        const Vertex& vertex = vertex_at(i);
        const Vec2 pixel = (Vec2(to_clip * Vec4(vertex.position, 1)) + 1.0f) * view_size / 2.0f;
        // The distance between a screen pixel and its texture pixel must be the same at all
        // corners of a triangle, which rules out scaling, rotation and mirroring. For a 64-pixel
        // texture, coordinates 0.5 and 1 at pixels 132 and 164 both give 100. Each triangle may
        // have its own distance.
        const Vec2 offset = pixel - vertex.uv * size;
        const bool is_first_corner = i % 3 == 0;  // of a triangle
        if (is_first_corner) shift = offset;
        const Vec2 change = glm::abs(offset - shift);
        if (!is_whole(pixel) || !is_whole(offset) || change.x > kTolerance || change.y > kTolerance)
            return false;
    }
    return true;
}

bool DrawCall::needs_mipmaps(Vec2 size) const {
    const auto area = [](Vec2 a, Vec2 b) { return std::abs(a.x * b.y - a.y * b.x); };
    const auto to_pixels = [&](const Vertex& vertex) {
        const Vec4 clip = to_clip * Vec4(vertex.position, 1);
        // The lower limit for w avoids dividing by zero or a negative number for points at or
        // behind the camera.
        return Vec2(clip) / std::max(clip.w, 0.001f) * view_size / 2.0f;
    };
    float pixels = 0, texels = 0;  // twice the area of the largest triangle
    for (std::uint32_t i = 0; i + 2 < submesh.count; i += 3) {
        const Vertex &a = vertex_at(i), &b = vertex_at(i + 1), &c = vertex_at(i + 2);
        const Vec2 first = to_pixels(a);
        const float triangle = area(to_pixels(b) - first, to_pixels(c) - first);
        if (triangle <= pixels) continue;
        pixels = triangle;
        texels = area((b.uv - a.uv) * size, (c.uv - a.uv) * size);
    }
    // Texture pixels per screen pixel. Up to this number, mipmaps aren't needed.
    constexpr float kMaxTexels = 2.6f * 2.6f;
    // Multiplying instead of dividing gives false when no triangle has an area. A 400 x 400
    // texture on 100 x 100 pixels has 16 texels per pixel, above the limit of 6.76; on 200 x 200
    // pixels it has 4.
    return texels > pixels * kMaxTexels;
}

}  // namespace rt
