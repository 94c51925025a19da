#pragma once

#include <memory>

#include "runtime/graphics/gl.h"
#include "runtime/texture.h"

namespace rt {

/// Caches a background that fills the view and is tinted, for example at night. In software,
/// drawing it again takes four times as long as copying it from the previous frame.
class KeptGround {
  public:
    struct Look {
        unsigned picture = 0;  ///< see `gl::number_of`
        Mat4 to_clip{0};
        Vec4 colour{0};
        bool operator==(const Look&) const = default;
    };
    struct Place {
        GLuint framebuffer;
        glm::ivec2 corner, size;
    };

    /// Copies the cached background into the image if it still matches `wanted`. Otherwise returns
    /// false, and the caller has to draw the background.
    bool show(const Look& wanted, const Place& at);
    /// Call after drawing the background. If it looked the same in the previous frame, it is copied
    /// from the image into the cache.
    void keep(const Look& painted, const Place& at);
    /// Call before each frame. Discards a cached background that the last frame didn't use.
    void begin_frame();

  private:
    Look look_;
    bool seen_ = false;
    std::shared_ptr<Texture> kept_;
};

}  // namespace rt
