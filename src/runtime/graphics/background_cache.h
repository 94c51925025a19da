#pragma once

#include <memory>

#include "runtime/graphics/gl.h"
#include "runtime/texture.h"

namespace rt {

/// Caches a background that fills the view and is tinted, for example at night. In software,
/// drawing it again takes four times as long as copying it from the previous frame.
class BackgroundCache {
  public:
    struct DrawState {
        unsigned image_id = 0;  ///< see `gl::image_id`
        Mat4 to_clip{0};
        Vec4 colour{0};
        bool operator==(const DrawState&) const = default;
    };
    struct Region {
        GLuint framebuffer;
        glm::ivec2 corner, size;
    };

    /// Copies the cached background into the image if it still matches `state`. Otherwise returns
    /// false, and the caller has to draw the background.
    bool draw_if_cached(const DrawState& state, const Region& region);
    /// Call after drawing the background. If it looked the same in the previous frame, it is copied
    /// from the image into the cache.
    void store_if_unchanged(const DrawState& state, const Region& region);
    /// Call before each frame. Discards a cached background that the last frame didn't use.
    void begin_frame();

  private:
    DrawState state_;
    bool was_used_ = false;
    std::shared_ptr<Texture> cached_;
};

}  // namespace rt
