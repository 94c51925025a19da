#pragma once

#include <memory>
#include <string>

#include "runtime/math.h"

namespace rt {
class Texture;
}  // namespace rt

namespace rt::ui {

/// An image cut out of a texture.
struct Sprite {
    /// Widths of the edges that keep their size when the image is stretched.
    struct Edges {
        float left = 0, right = 0, top = 0, bottom = 0;
    };

    std::string name;
    std::shared_ptr<Texture> texture;
    /// Area in the texture, whose coordinates run from (0, 0) at the bottom left to (1, 1).
    Rect uv_area;
    Vec2 size{0};  ///< natural size in canvas units
    Edges edges{};

    bool has_edges() const { return edges.left + edges.right > 0 || edges.top + edges.bottom > 0; }
};
using SpritePtr = std::shared_ptr<const Sprite>;

/// Cuts a sprite out of a texture. `area` is the part to cut out, in pixels from the top left. If
/// `area` was written for an image of a different size than the texture, `sheet_size` is the size
/// of that image; 0 means the texture's own size. Anything outside the texture is cut off.
SpritePtr cut_sprite(std::shared_ptr<Texture> texture, const Rect& area, std::string name = {},
                     Vec2 sheet_size = Vec2(0), const Sprite::Edges& edges = {});

}  // namespace rt::ui
