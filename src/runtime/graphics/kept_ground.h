#pragma once

#include <memory>

#include "runtime/graphics/gl.h"
#include "runtime/texture.h"

namespace rt {

/// A picture that fills the view in a colour other than its own, as by night. Software paints it
/// four times as slowly as a copy of what it was a frame before.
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

    /// Shows it if it has stayed as it was; else it has to be painted.
    bool show(const Look& wanted, const Place& at);
    /// Takes it as it was just painted, once it has stayed for a frame.
    void keep(const Look& painted, const Place& at);
    /// Call this before each frame: what hasn't been seen in the last one is forgotten.
    void begin_frame();

  private:
    Look look_;
    bool seen_ = false;
    std::shared_ptr<Texture> kept_;
};

}  // namespace rt
