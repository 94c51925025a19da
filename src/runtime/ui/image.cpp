/*
 * Decides whether a point hits a graphic, and turns images into textured quads on a draw list.
 * Each `paint` returns early if there is nothing to draw; otherwise it sets the material and
 * texture before it adds the quads that use them. A sprite with edges goes through `paint_slices`,
 * which cuts each axis separately with `Slices` and combines the cuts into a grid of up to nine
 * quads.
 */
#include "runtime/ui/image.h"

#include <algorithm>
#include <array>

#include "runtime/material.h"
#include "runtime/ui/draw_list.h"

namespace rt::ui {
namespace {

/// The material shared by all images, which differ only in their textures.
const std::shared_ptr<Material>& image_material() {
    static const auto material = std::make_shared<Material>("picture");
    return material;
}

/// Divides a stretched image along one axis into first edge, middle and second edge. `positions`
/// contains their boundaries in the box, `uv` those in the texture. If the edges don't fit into the
/// box, both are shrunk by the same factor.
struct Slices {
    std::array<float, 4> positions, uv;

    struct ImageAxis {
        float start, length;        ///< in the box
        float low_edge, high_edge;  ///< widths of the edges
        float natural_length;       ///< of the image when it isn't stretched
        float uv_start, uv_length;  ///< in the texture
    };
    explicit Slices(const ImageAxis& axis) {
        const auto& [start, length, low, high, natural_length, uv_start, uv_length] = axis;
        // An axis of length 30 with edges of 20 and 40 gives 0.5, so the edges become 10 and 20
        // and the middle vanishes. Without edges, the condition avoids a division by zero.
        const float shrink = std::min(1.0f, low + high > 0 ? length / (low + high) : 1.0f);
        const float uv_scale = natural_length > 0 ? uv_length / natural_length : 0;
        positions = {start, start + low * shrink, start + length - high * shrink, start + length};
        // `shrink` isn't applied here, so a shrunken edge still shows its whole part of the
        // texture.
        uv = {uv_start, uv_start + low * uv_scale, uv_start + uv_length - high * uv_scale,
              uv_start + uv_length};
    }
};

}  // namespace

bool Graphic::is_hit_by(Vec2 canvas_point) const {
    if (!is_hit_target) return false;
    const Vec2 point(glm::inverse(object().to_world()) * Vec4(canvas_point, 0, 1));
    const Rect r = box().rect();
    const float left = hit_inset.x, bottom = hit_inset.y, right = hit_inset.z, top = hit_inset.w;
    // The left and bottom borders count as inside, the right and top ones don't, so two boxes that
    // touch don't both claim a point on their shared border.
    return point.x >= r.x + left && point.y >= r.y + bottom && point.x < r.x + r.w - right &&
           point.y < r.y + r.h - top;
}

void Image::paint(DrawList& draw_list) const {
    Rect area = box().rect();
    if (!sprite) {
        if (!fills_with_colour) return;
        draw_list.set_material(image_material(), nullptr);
        return draw_list.add_quad(area, {}, colour * state_tint);
    }
    draw_list.set_material(image_material(), sprite->texture);
    if (sliced && sprite->has_edges()) return paint_slices(draw_list, area);
    Rect uv = sprite->uv_area;
    if (filled_upwards) {
        // The texture area shrinks with the box, so a partly filled image is cut off, not
        // squeezed.
        area.h *= filled_fraction;
        uv.h *= filled_fraction;
    } else {
        area.w *= filled_fraction;
        uv.w *= filled_fraction;
    }
    draw_list.add_quad(area, uv, colour * state_tint);
}

void Image::paint_slices(DrawList& draw_list, const Rect& area) const {
    const Sprite& s = *sprite;
    // The fraction shortens the box but not the texture area, so the far edge stays visible at the
    // end of the fill. With width 100, edges of 10 and a fraction of 0.25, the cuts are 0, 10, 15
    // and 25 from the start.
    const Slices x({.start = area.x,
                    .length = area.w * (filled_upwards ? 1 : filled_fraction),
                    .low_edge = s.edges.left,
                    .high_edge = s.edges.right,
                    .natural_length = s.size.x,
                    .uv_start = s.uv_area.x,
                    .uv_length = s.uv_area.w});
    const Slices y({.start = area.y,
                    .length = area.h * (filled_upwards ? filled_fraction : 1),
                    .low_edge = s.edges.bottom,
                    .high_edge = s.edges.top,
                    .natural_length = s.size.y,
                    .uv_start = s.uv_area.y,
                    .uv_length = s.uv_area.h});
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect slice{x.positions[column], y.positions[row],
                             x.positions[column + 1] - x.positions[column],
                             y.positions[row + 1] - y.positions[row]};
            // Skips edges of zero width and a middle that the edges have used up.
            if (slice.w <= 0 || slice.h <= 0) continue;
            draw_list.add_quad(slice,
                               {x.uv[column], y.uv[row], x.uv[column + 1] - x.uv[column],
                                y.uv[row + 1] - y.uv[row]},
                               colour * state_tint);
        }
    }
}

void TextureImage::paint(DrawList& draw_list) const {
    if (!texture) return;
    draw_list.set_material(material ? material : image_material(), texture);
    draw_list.add_quad(box().rect(), {0, 0, 1, 1}, colour * state_tint);
}

}  // namespace rt::ui
