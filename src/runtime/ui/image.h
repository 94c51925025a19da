#pragma once

#include "runtime/ui/graphic.h"
#include "runtime/ui/sprite.h"

namespace rt {
class Material;
}  // namespace rt

namespace rt::ui {

/// A sprite over the whole box. One with edges is stretched between them only.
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

/// A whole texture over the box, with a material of its own when it needs one.
class TextureImage : public Graphic {
  public:
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;

    void paint(Brush& brush) const override;
};

}  // namespace rt::ui
