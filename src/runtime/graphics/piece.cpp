/*
 * Examines a piece, a run of triangle corners with a matrix to clip space and material parameters,
 * to find out how its drawing can be simplified. The piece's own parameters take precedence over
 * those of its material. Only `drop_lens` changes the piece: it removes a perspective that is
 * barely noticeable. It has to run before `fills_view` and `is_dot_for_dot`, which reject any
 * piece with perspective.
 */
#include "runtime/graphics/piece.h"

#include <algorithm>
#include <cmath>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/shaders.h"

namespace rt {

const Parameters::Value* Piece::value(std::string_view name) const {
    const Parameters::Value* found = own.find(name);
    return found ? found : material.parameters.find(name);
}

Colour Piece::colour() const { return own.colour("_Color", material.parameters.colour("_Color")); }

// Returns null if the parameter is missing, isn't a texture or holds an empty pointer.
const Texture* Piece::picture() const {
    const Parameters::Value* found = value("_MainTex");
    const auto* texture = found ? std::get_if<std::shared_ptr<Texture>>(found) : nullptr;
    return texture ? texture->get() : nullptr;
}

// Tests the piece's colour and each corner's colour separately, not their product, and stops at
// the first that fails.
bool Piece::all_colours(auto&& are) const {
    if (!are(colour())) return false;
    for (std::uint32_t i = 0; i < part.count; ++i) {
        if (!are(corner(i).colour)) return false;
    }
    return true;
}

bool Piece::is_white() const {
    return all_colours([](const Colour& c) { return c == Colour{}; });
}

bool Piece::is_solid() const {
    return all_colours([](const Colour& c) { return c.a == 1; });
}

// A missing parameter counts as 0, but one that isn't a float fails the test. A shader that lists
// no names is never calm.
bool Piece::is_calm(const Shader& shader) const {
    return !shader.calm.empty() && std::ranges::all_of(shader.calm, [&](std::string_view name) {
        const Parameters::Value* found = value(name);
        const float* number = found ? std::get_if<float>(found) : nullptr;
        return !found || (number && *number == 0);
    });
}

// The matrix is stored by columns, so these are the amounts that x, y and z add to w. If all are
// 0, each corner has the same w.
bool Piece::has_lens() const { return to_clip[0].w != 0 || to_clip[1].w != 0 || to_clip[2].w != 0; }

bool Piece::is_straight() const {
    return to_clip[0].w == 0 && to_clip[1].w == 0 && to_clip[0].y == 0 && to_clip[1].x == 0;
}

bool Piece::fills_view() const {
    constexpr std::uint32_t kSquare = 6;
    // The test below compares only the bounds, which would also cover the view for a rotated quad
    // that leaves its corners free.
    if (part.count != kSquare || has_lens() || !is_straight()) return false;
    Vec2 low(0), high(0);
    for (std::uint32_t i = 0; i < part.count; ++i) {
        const Vec2 seen(to_clip * Vec4(corner(i).position, 1));
        low = glm::min(low, seen), high = glm::max(high, seen);
    }
    constexpr float kEdge = 0.9999f;
    return std::max(low.x, low.y) <= -kEdge && std::min(high.x, high.y) >= kEdge;
}

// Replaces the perspective with a single distance if the corners' distances differ by at most
// 0.02% of the nearest, or 30% for a figure. Distances from 10 to 12 are close enough for a
// figure, but not for other pieces.
void Piece::drop_lens(bool figure) {
    constexpr float kFlat = 2e-4f, kFlatFigure = 0.3f;
    // A rotation that moves the ends of a piece by fewer pixels than this isn't visible.
    const float unseen = figure ? 3 : 0.01f;
    if (!has_lens()) return;
    const Vec4 pivot = to_clip[3];
    // Starting with the origin's distance ensures that `pivot.w` is positive once the check below
    // has passed.
    float nearest = pivot.w, farthest = pivot.w;
    Vec2 reach(0);
    for (std::uint32_t i = 0; i < part.count; ++i) {
        const Vec3& place = corner(i).position;
        const float distance = (to_clip * Vec4(place, 1)).w;
        nearest = std::min(nearest, distance), farthest = std::max(farthest, distance);
        reach = glm::max(reach, glm::abs(Vec2(place)));
    }
    if (nearest <= 0 || farthest - nearest > nearest * (figure ? kFlatFigure : kFlat)) return;
    // Scales by the middle distance: 11 for distances from 10 to 12.
    to_clip /= (nearest + farthest) / 2;
    for (int i = 0; i < 4; ++i) to_clip[i].w = i == 3 ? 1 : 0;
    // Keeps the origin exactly where the perspective put it, instead of where the middle distance
    // would.
    to_clip[3].x = pivot.x / pivot.w, to_clip[3].y = pivot.y / pivot.w;
    for (int i = 0; i < 2; ++i) {  // removes tiny rotations
        float& aside = to_clip[i][1 - i];
        // An entry of 0.00002 with a reach of 100 and a view of 1000 pixels gives 2, which is
        // removed for a figure but kept otherwise.
        if (std::abs(aside) * reach[i] * view[1 - i] < unseen) aside = 0;
    }
}

// Finds the screen rectangle, in pixels, around the visible part of the texture, treating the
// piece as a parallelogram. Returns the whole view if that can't be worked out. The piece needs a
// picture and at least one corner.
Rect Piece::shown_part() const {
    const Rect all{0, 0, view.x, view.y};
    const Vertex *low = &corner(0), *high = low;  // at the texture's lower left and upper right
    for (std::uint32_t i = 1; i < part.count; ++i) {
        const Vertex& own = corner(i);
        if (own.uv.x <= low->uv.x && own.uv.y <= low->uv.y) low = &own;
        if (own.uv.x >= high->uv.x && own.uv.y >= high->uv.y) high = &own;
    }
    Vec3 right = high->position, up = low->position;  // the other two corners, found below
    for (std::uint32_t i = 0; i < part.count; ++i) {
        const Vertex& own = corner(i);
        if (own.uv.x > low->uv.x && own.uv.y < high->uv.y) right = own.position;
        if (own.uv.x < high->uv.x && own.uv.y > low->uv.y) up = own.position;
    }
    const Vec2 size = high->uv - low->uv;
    const bool within = low->uv.x >= 0 && low->uv.y >= 0 && high->uv.x <= 1 && high->uv.y <= 1;
    // Coordinates outside 0 to 1 go beyond the area that the opacity blocks describe, and an empty
    // size would cause a division by zero below.
    if (!within || size.x <= 0 || size.y <= 0) return all;
    const Rect shown = gl::shown_part(*picture(), {low->uv.x, low->uv.y, size.x, size.y});
    Vec2 from = view, to(0);
    for (const Vec2 uv :
         {Vec2(shown.x, shown.y), Vec2(shown.x + shown.w, shown.y),
          Vec2(shown.x, shown.y + shown.h), Vec2(shown.x + shown.w, shown.y + shown.h)}) {
        const Vec2 at = (uv - low->uv) / size;
        const Vec3 place =
            low->position + (right - low->position) * at.x + (up - low->position) * at.y;
        const Vec4 seen = to_clip * Vec4(place, 1);
        if (seen.w <= 0) return all;  // the piece extends behind the camera
        const Vec2 pixel = (Vec2(seen) / seen.w + 1.0f) * view / 2.0f;
        from = glm::min(from, pixel), to = glm::max(to, pixel);
    }
    constexpr float kEdge = 2;
    from = glm::max(glm::floor(from) - kEdge, Vec2(0));
    // The outer `max` prevents a negative size if the piece is outside the view: from 118 to 100
    // becomes an empty width at 118.
    to = glm::max(glm::min(glm::ceil(to) + kEdge, view), from);
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

bool Piece::is_dot_for_dot(Vec2 size) const {
    if (has_lens()) return false;
    constexpr float kMost = 0.01f;
    const auto whole = [](Vec2 v) {
        const Vec2 rest = glm::abs(v - glm::round(v));
        return rest.x < kMost && rest.y < kMost;
    };
    Vec2 shift(0);
    for (std::uint32_t i = 0; i < part.count; ++i) {
        const Vertex& vertex = corner(i);
        const Vec2 pixel = (Vec2(to_clip * Vec4(vertex.position, 1)) + 1.0f) * view / 2.0f;
        const Vec2 moved = pixel - vertex.uv * size;
        // Each triangle has its own shift, so quads that are placed independently can still pass.
        if (i % 3 == 0) shift = moved;
        const Vec2 change = glm::abs(moved - shift);
        if (!whole(pixel) || !whole(moved) || change.x > kMost || change.y > kMost) return false;
    }
    return true;
}

// Compares texture area with screen area for the triangle that is largest on screen. Both areas
// are twice the real ones, which doesn't affect the ratio.
bool Piece::shrinks(Vec2 size) const {
    const auto area = [](Vec2 a, Vec2 b) { return std::abs(a.x * b.y - a.y * b.x); };
    const auto seen = [&](const Vertex& vertex) {
        const Vec4 place = to_clip * Vec4(vertex.position, 1);
        return Vec2(place) / std::max(place.w, 0.001f) * view / 2.0f;
    };
    float pixels = 0, texels = 0;
    for (std::uint32_t i = 0; i + 2 < part.count; i += 3) {
        const Vertex &a = corner(i), &b = corner(i + 1), &c = corner(i + 2);
        const Vec2 first = seen(a);
        const float triangle = area(seen(b) - first, seen(c) - first);
        // Also skips triangles without area. If there are no others, both values stay 0 and the
        // result is false.
        if (triangle <= pixels) continue;
        pixels = triangle;
        texels = area((b.uv - a.uv) * size, (c.uv - a.uv) * size);
    }
    // Texture pixels per screen pixel. Up to this number, mipmaps aren't needed.
    constexpr float kMostTexels = 2.6f * 2.6f;
    // The limit is 6.76: 100 by 100 texels on 50 by 50 pixels give 4, which passes as not shrunk,
    // but on 30 by 30 they give about 11.
    return texels > pixels * kMostTexels;
}

}  // namespace rt
