#pragma once

#include <cstdint>
#include <memory>

#include "runtime/scene.h"
#include "runtime/texture.h"

namespace rt {

class Material;

/// Renders the part of the scene in front of its object, along the object's z axis. Cameras draw in
/// the order of `depth`, each on top of the previous ones.
class Camera : public Component {
  public:
    enum class Clear {
        colour,  ///< fills the viewport with the background colour first
        depth,   ///< keeps the image, but clears the depth buffer
        nothing,
    };

    float depth = 0;
    std::uint32_t mask = ~0u;   ///< bit n: draws the objects of layer n
    Rect viewport{0, 0, 1, 1};  ///< as fractions of the image, from the bottom left
    Clear clear = Clear::colour;
    Colour background{0, 0, 0, 1};
    bool orthographic = false;
    float size = 5;            ///< orthographic: half the visible height
    float field_of_view = 60;  ///< perspective: vertical field of view in degrees
    float near = 0.3f;
    float far = 1000;
    std::shared_ptr<Texture> target;  ///< draws into this texture instead of the screen

    Mat4 view() const;        ///< transforms from world space to camera space
    Mat4 projection() const;  ///< transforms from camera space to clip space
    /// Returns the width and height of the viewport in pixels.
    Vec2 viewport_size() const;

    /// Projects a point into the viewport: x and y from 0 to 1, z = distance from the camera.
    Vec3 to_viewport(const Vec3& world) const;
    /// Projects a point onto the whole image: x and y in pixels from the bottom left, z = distance
    /// from the camera.
    Vec3 to_screen(const Vec3& world) const;
    /// Returns the world position that appears at (x, y) of the viewport at distance z.
    Vec3 viewport_to_world(const Vec3& point) const;
    Vec3 screen_to_world(const Vec3& point) const;

  private:
    Vec2 target_size() const;
};

/// A component on a camera's object that post-processes the whole image after that camera has
/// drawn.
class ImageEffect : public Component {
  public:
    /// Fills `target` from `source`, usually with `blit`. Returns false to leave the image
    /// unchanged.
    virtual bool on_image(const std::shared_ptr<Texture>& source,
                          const std::shared_ptr<Texture>& target) = 0;
};

/// Draws `source` over the whole `target` with a material. `target` has to be created with
/// `Texture::target`. The shader receives `source` as "_MainTex".
void blit(const std::shared_ptr<Texture>& source, const std::shared_ptr<Texture>& target,
          const Material& material);

}  // namespace rt
