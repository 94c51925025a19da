/*
 * Turns quads into batches of triangles in world space. The transform, state and material that
 * were set last apply to each quad that follows. `add_quad` applies opacity, transforms the
 * corners and clips them, `batch_for` chooses a batch, and `add_polygon` adds the triangles. All
 * batches index into one shared vertex list. `write_to` joins their indices in the order of the
 * batches, which is therefore the drawing order.
 */
#include "runtime/ui/draw_list.h"

#include <algorithm>
#include <cstring>

namespace rt::ui {
namespace {

// Rectangles that only touch don't overlap: with x from 0 to 10 and from 10 to 20, the test 10 <
// 10 fails. Quads side by side therefore don't force a new batch.
bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

Rect union_of(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.w, b.x + b.w) - x, std::max(a.y + a.h, b.y + b.h) - y};
}

// Needs at least one corner.
Rect bounds_of(std::span<const Vertex> corners) {
    Vec2 low = Vec2(corners[0].position), high = low;
    for (const Vertex& corner : corners) {
        low = glm::min(low, Vec2(corner.position));
        high = glm::max(high, Vec2(corner.position));
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

enum Axis : int { kX, kY };

/// Values for `sign`: which part of a polygon to keep.
constexpr float kAboveEdge = 1, kBelowEdge = -1;

/// Clips a polygon at one side of a window. Keeps the part whose coordinates along the axis are
/// above or below `edge`.
void clip_edge(std::vector<Vertex>& polygon, Axis axis, float edge, float sign) {
    std::vector<Vertex> clipped;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vertex& from = polygon[i];
        const Vertex& to = polygon[(i + 1) % polygon.size()];
        // Signed distances from the edge, which are negative on the side that is cut off.
        const float a = (from.position[axis] - edge) * sign, b = (to.position[axis] - edge) * sign;
        if (a >= 0) clipped.push_back(from);
        if ((a < 0) == (b < 0)) continue;
        // The ends lie on different sides here, so `a - b` is never 0. Going from x = 0 to 100
        // with the part below 75 kept, `a` is 75, `b` is -25 and `t` is 0.75. The new corner is at
        // x = 75, with the uv three quarters of the way along. The colour needs no blending,
        // because all corners of a quad have the same one.
        const float t = a / (a - b);
        clipped.push_back({from.position + (to.position - from.position) * t,
                           from.uv + (to.uv - from.uv) * t, from.colour});
    }
    polygon = std::move(clipped);
}

template <class T>
bool has_same_bytes(const std::vector<T>& x, const std::vector<T>& y) {
    // `data()` of an empty vector may be null, which `memcmp` doesn't allow even for a length of
    // 0.
    return x.size() == y.size() &&
           (x.empty() || std::memcmp(x.data(), y.data(), x.size() * sizeof(T)) == 0);
}

}  // namespace

void DrawList::clear() {
    vertices_.clear();
    // The batches stay in the vector to keep the memory of their indices. `batch_for` resets each
    // one when it is used again.
    used_batches_ = 0;
}

void DrawList::set_transform_and_state(const Mat4& to_world, const InheritedState& state) {
    // The columns of the matrix are the directions of the box's axes and its origin. Rotation and
    // scale in the plane are kept, while depth is dropped.
    right_ = Vec2(to_world[0]);
    up_ = Vec2(to_world[1]);
    origin_ = Vec2(to_world[3]);
    state_ = state;
}

void DrawList::set_material(const std::shared_ptr<Material>& material,
                            const std::shared_ptr<Texture>& texture) {
    material_ = material;
    texture_ = texture;
}

void DrawList::add_quad(const Rect& area, const Rect& uv, const Colour& colour) {
    Colour vertex_colour = colour;
    vertex_colour.a *= state_.opacity;
    if (vertex_colour.a <= 0) return;
    const auto corner = [&](float right, float top) -> Vertex {
        const Vec2 at =
            origin_ + right_ * (area.x + area.w * right) + up_ * (area.y + area.h * top);
        return {Vec3(at, 0), {uv.x + uv.w * right, uv.y + uv.h * top}, vertex_colour};
    };
    const Vertex corners[] = {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
    // For a rotated quad, this is the upright rectangle around it, which is larger than the quad.
    const Rect bounds = bounds_of(corners);
    const Rect& clip_area = state_.clip_area;
    if (!overlap(bounds, clip_area)) return;
    // A quad that lies completely inside needs no clipping, which saves the temporary vectors.
    if (bounds.x >= clip_area.x && bounds.y >= clip_area.y &&
        bounds.x + bounds.w <= clip_area.x + clip_area.w &&
        bounds.y + bounds.h <= clip_area.y + clip_area.h) {
        return add_polygon(corners, bounds);
    }
    std::vector<Vertex> polygon(std::begin(corners), std::end(corners));
    clip_edge(polygon, kX, clip_area.x, kAboveEdge);
    clip_edge(polygon, kX, clip_area.x + clip_area.w, kBelowEdge);
    clip_edge(polygon, kY, clip_area.y, kAboveEdge);
    clip_edge(polygon, kY, clip_area.y + clip_area.h, kBelowEdge);
    // Nothing may be left of a rotated quad, even if its bounds overlap the clip area.
    if (polygon.size() >= 3) add_polygon(polygon, bounds_of(polygon));
}

void DrawList::add_polygon(std::span<const Vertex> polygon, const Rect& bounds) {
    Batch& batch = batch_for(bounds);
    const auto first = static_cast<std::uint32_t>(vertices_.size());
    vertices_.insert(vertices_.end(), polygon.begin(), polygon.end());
    // A clipped quad is still convex, so a fan around its first corner fills it. Five corners give
    // the triangles 0-1-2, 0-2-3 and 0-3-4, counted from `first`.
    for (std::uint32_t i = 2; i < polygon.size(); ++i) {
        batch.indices.insert(batch.indices.end(), {first, first + i - 1, first + i});
    }
}

/// Returns the batch for the next quad. This is an earlier batch with the same material and
/// texture, unless a batch drawn after it would then cover the quad.
DrawList::Batch& DrawList::batch_for(const Rect& bounds) {
    for (std::size_t i = used_batches_; i-- > 0;) {
        Batch& batch = batches_[i];
        // This is checked before the overlap, because a quad may cover others in its own batch: it
        // comes later in the indices.
        if (batch.material == material_ && batch.texture == texture_) {
            batch.bounds = union_of(batch.bounds, bounds);
            return batch;
        }
        // The bounds enclose all quads of a batch and the gaps between them. An overlap with a gap
        // only costs an extra batch; the drawing order stays right.
        if (overlap(batch.bounds, bounds)) break;
    }
    if (used_batches_ == batches_.size()) batches_.emplace_back();
    Batch& batch = batches_[used_batches_];
    ++used_batches_;
    batch.material = material_;
    batch.texture = texture_;
    batch.indices.clear();
    batch.bounds = bounds;
    return batch;
}

void DrawList::write_to(Mesh& mesh) {
    indices_.clear();
    parts_.clear();
    for (std::size_t i = 0; i < used_batches_; ++i) {
        const std::vector<std::uint32_t>& batch_indices = batches_[i].indices;
        parts_.push_back({static_cast<std::uint32_t>(indices_.size()),
                          static_cast<std::uint32_t>(batch_indices.size())});
        indices_.insert(indices_.end(), batch_indices.begin(), batch_indices.end());
    }
    // Unused batches must not keep textures alive.
    for (std::size_t i = used_batches_; i < batches_.size(); ++i) batches_[i].texture = nullptr;
    // The parts are set even if the quads are unchanged, because the same indices can be split
    // into batches differently.
    mesh.submeshes = parts_;
    if (has_same_bytes(mesh.vertices, vertices_) && has_same_bytes(mesh.indices, indices_)) return;
    mesh.vertices = vertices_;
    mesh.indices = indices_;
    mesh.mark_changed();
}

}  // namespace rt::ui
