#pragma once

#include <memory>

#include "runtime/graphics/gl.h"
#include "runtime/texture.h"

namespace rt {

/// Keeps a copy of a background that fills the view and is tinted, as by night. In software,
/// painting it anew takes four times as long as copying it from the frame before.
class KeptGround {
  public:
    struct Look {
        unsigned picture = 0;  ///< `gl::number_of`
        Mat4 to_clip{0};
        Vec4 colour{0};
        bool operator==(const Look&) const = default;
    };
    struct Place {
        GLuint framebuffer;
        glm::ivec2 corner, size;
    };

    /// Copies the kept background into the picture if it still looks as `wanted`. Otherwise returns
    /// false, and it has to be painted.
    bool show(const Look& wanted, const Place& at);
    /// Call this after painting the background. If it looked the same in the frame before, it is
    /// copied from the picture and kept.
    void keep(const Look& painted, const Place& at);
    /// Call this before each frame. It drops a kept background that the last frame didn't use.
    void begin_frame();

  private:
    Look look_;
    bool seen_ = false;
    std::shared_ptr<Texture> kept_;
};

}  // namespace rt
