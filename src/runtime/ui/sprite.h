#pragma once

#include <memory>
#include <string>

#include "runtime/math.h"

namespace rt {
class Texture;
}  // namespace rt

namespace rt::ui {

/// A picture cut out of a texture.
struct Sprite {
    /// Widths of the edges that keep their size when the picture is stretched.
    struct Edges {
        float left = 0, right = 0, top = 0, bottom = 0;
    };

    std::string name;
    std::shared_ptr<Texture> texture;
    Rect area;     ///< in the texture, which is (0, 0) to (1, 1) from the bottom left
    Vec2 size{0};  ///< natural size in canvas units
    Edges edges{};

    bool stretches() const { return edges.left + edges.right > 0 || edges.top + edges.bottom > 0; }
};
using SpritePtr = std::shared_ptr<const Sprite>;

/// Cuts a sprite out of a texture. `place` is in pixels from the top left of a picture of the size
/// `listed`, for which a list of sprites was written; 0 is the texture's own size. What lies
/// outside is cut off.
SpritePtr cut_sprite(std::shared_ptr<Texture> texture, const Rect& place, std::string name = {},
                     Vec2 listed = Vec2(0), const Sprite::Edges& edges = {});

}  // namespace rt::ui
