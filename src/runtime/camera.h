#pragma once

#include <cstdint>
#include <memory>

#include "runtime/scene.h"
#include "runtime/texture.h"

namespace rt {

class Material;

/// Shows the part of the scene that its object looks at, along its own z. Cameras draw in the order
/// of `depth`, each over the picture of those before it.
class Camera : public Component {
  public:
    enum class Clear {
        colour,  ///< fills its viewport with the background first
        depth,   ///< keeps the picture, clears the depth buffer
        nothing,
    };

    float depth = 0;
    std::uint32_t mask = ~0u;   ///< bit n: draws the objects of layer n
    Rect viewport{0, 0, 1, 1};  ///< as shares of the picture, from the bottom left
    Clear clear = Clear::colour;
    Colour background{0, 0, 0, 1};
    bool orthographic = false;
    float size = 5;            ///< orthographic: half the height it shows
    float field_of_view = 60;  ///< perspective: degrees from bottom to top
    float near = 0.3f;
    float far = 1000;
    std::shared_ptr<Texture> target;  ///< draws into this picture instead of the screen

    Mat4 view() const;        ///< from the world to the camera
    Mat4 projection() const;  ///< from the camera to clip space
    /// Width and height of its viewport in pixels.
    Vec2 pixel_size() const;

    /// Where a point appears: x and y from 0 to 1 across the viewport, z its distance.
    Vec3 to_viewport(const Vec3& world) const;
    /// Where a point appears in the whole picture: x and y in pixels from the bottom left, z its
    /// distance.
    Vec3 to_screen(const Vec3& world) const;
    /// The point that appears at (x, y) of the viewport at the distance z.
    Vec3 viewport_to_world(const Vec3& place) const;
    Vec3 screen_to_world(const Vec3& place) const;

  private:
    Vec2 picture_size() const;
};

/// A component on a camera's object that changes the whole picture after that camera has drawn.
class ImageEffect : public Component {
  public:
    /// Fills `target` from `source`, usually with `blit`. Returns false to leave the picture as it
    /// is.
    virtual bool on_image(const std::shared_ptr<Texture>& source,
                          const std::shared_ptr<Texture>& target) = 0;
};

/// Draws `source` over the whole `target` (made by `Texture::target`) with a material; `source`
/// becomes its "_MainTex".
void blit(const std::shared_ptr<Texture>& source, const std::shared_ptr<Texture>& target,
          const Material& material);

}  // namespace rt
