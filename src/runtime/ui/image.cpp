#include "runtime/ui/image.h"

#include <algorithm>

#include "runtime/material.h"
#include "runtime/ui/brush.h"

namespace rt::ui {
namespace {

/// The material shared by all images, which differ only in their textures.
const std::shared_ptr<Material>& picture_material() {
    static const auto material = std::make_shared<Material>("picture");
    return material;
}

/// Divides a stretched image along one axis into first edge, middle and second edge. `at` contains
/// their boundaries in the box, `uv` those in the texture. If the edges don't fit into the box,
/// both are shrunk by the same factor.
struct Slices {
    float at[4];
    float uv[4];

    Slices(float start, float length, float low, float high, float natural, float uv_start,
           float uv_length) {
        const float shrink = std::min(1.0f, low + high > 0 ? length / (low + high) : 1.0f);
        const float share = natural > 0 ? uv_length / natural : 0;
        at[0] = start, at[1] = start + low * shrink;
        at[2] = start + length - high * shrink, at[3] = start + length;
        uv[0] = uv_start, uv[1] = uv_start + low * share;
        uv[2] = uv_start + uv_length - high * share, uv[3] = uv_start + uv_length;
    }
};

}  // namespace

bool Graphic::catches(Vec2 on_canvas) const {
    if (!target) return false;
    const Vec2 point(glm::inverse(object().to_world()) * Vec4(on_canvas, 0, 1));
    const Rect r = box().rect();
    return point.x >= r.x + grip.x && point.y >= r.y + grip.y && point.x < r.x + r.w - grip.z &&
           point.y < r.y + r.h - grip.w;
}

void Image::paint(Brush& brush) const {
    Rect place = box().rect();
    if (!sprite) {
        if (!plain) return;
        brush.use(picture_material(), nullptr);
        return brush.quad(place, {}, colour * shade);
    }
    brush.use(picture_material(), sprite->texture);
    if (sliced && sprite->stretches()) return paint_slices(brush, place);
    Rect uv = sprite->area;
    (filled_upwards ? place.h : place.w) *= filled;
    (filled_upwards ? uv.h : uv.w) *= filled;
    brush.quad(place, uv, colour * shade);
}

void Image::paint_slices(Brush& brush, const Rect& place) const {
    const Sprite& s = *sprite;
    const Slices x(place.x, place.w * (filled_upwards ? 1 : filled), s.edges.left, s.edges.right,
                   s.size.x, s.area.x, s.area.w);
    const Slices y(place.y, place.h * (filled_upwards ? filled : 1), s.edges.bottom, s.edges.top,
                   s.size.y, s.area.y, s.area.h);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect at{x.at[column], y.at[row], x.at[column + 1] - x.at[column],
                          y.at[row + 1] - y.at[row]};
            if (at.w <= 0 || at.h <= 0) continue;
            brush.quad(at,
                       {x.uv[column], y.uv[row], x.uv[column + 1] - x.uv[column],
                        y.uv[row + 1] - y.uv[row]},
                       colour * shade);
        }
    }
}

void TextureImage::paint(Brush& brush) const {
    if (!texture) return;
    brush.use(material ? material : picture_material(), texture);
    brush.quad(box().rect(), {0, 0, 1, 1}, colour * shade);
}

}  // namespace rt::ui
