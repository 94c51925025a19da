#pragma once

#include "runtime/ui/graphic.h"
#include "runtime/ui/sprite.h"

namespace rt {
class Material;
}  // namespace rt

namespace rt::ui {

/// Draws a sprite over the whole box. If the sprite has edges, they keep their size and only the
/// area between them is stretched.
class Image : public Graphic {
  public:
    SpritePtr sprite;
    /// If there is no sprite: whether to fill the box with the colour.
    bool fills_with_colour = false;
    bool sliced = true;  ///< if false, the edges are stretched with the rest
    /// Whether `filled_fraction` starts at the bottom instead of the left.
    bool filled_upwards = false;
    float filled_fraction = 1;  ///< fraction of the image that is drawn

    void paint(DrawList& draw_list) const override;

  private:
    void paint_slices(DrawList& draw_list, const Rect& area) const;
};

/// Draws a whole texture over the box, optionally with its own material.
class TextureImage : public Graphic {
  public:
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;

    void paint(DrawList& draw_list) const override;
};

}  // namespace rt::ui
