#pragma once

#include "runtime/ui/graphic.h"
#include "runtime/ui/sprite.h"

namespace rt {
class Material;
}  // namespace rt

namespace rt::ui {

/// Draws a sprite over the whole box. If the sprite has edges, only what lies between them is
/// stretched.
class Image : public Graphic {
  public:
    SpritePtr sprite;
    bool plain = false;           ///< without a sprite: fills the box with its colour
    bool sliced = true;           ///< off: edges are stretched with the rest
    bool filled_upwards = false;  ///< `filled` counts from the bottom, not from the left
    float filled = 1;             ///< share of it that is drawn

    void paint(Brush& brush) const override;

  private:
    void paint_slices(Brush& brush, const Rect& place) const;
};

/// Draws a whole texture over the box, with a material of its own if it needs one.
class TextureImage : public Graphic {
  public:
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;

    void paint(Brush& brush) const override;
};

}  // namespace rt::ui
