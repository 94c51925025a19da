#pragma once

#include <epoxy/gl.h>

#include <string>
#include <utility>

#include "runtime/math.h"

namespace rt {
class Texture;
}

// OpenGL helpers shared by the files in this folder. Colours in graphics memory are multiplied by
// their opacity, so that filtering causes no dark edges.
namespace rt::gl {

/// Returns the number of the OpenGL context that is current on this thread, or 0 if there is none.
int context_id();
/// Returns a new number for a context that was just made current, and stores it as this thread's
/// `context_id`.
int assign_context_id();
void set_context_id(int id);

enum class Kind { texture, buffer, vertex_array, framebuffer, renderbuffer, sampler, program };

/// Returns the name of the graphics chip, or of the software renderer.
std::string gpu_name();
/// Whether a graphics chip does the rendering. Also true after `set_gpu_emulation(true)`. The
/// software renderer supports the same features, but some of them take ten times as long.
bool has_gpu();
/// Sets whether the software renderer draws everything in the same way as a graphics chip.
void set_gpu_emulation(bool on);

/// Owns an OpenGL object, such as a texture or a buffer. The destructor deletes the object unless
/// its context no longer exists.
class Resource {
  public:
    Resource() = default;
    explicit Resource(Kind kind);
    Resource(Kind kind, GLuint name) : kind_(kind), name_(name), context_id_(gl::context_id()) {}
    Resource(Resource&& other) noexcept { *this = std::move(other); }
    Resource& operator=(Resource&& other) noexcept;
    ~Resource() { reset(); }

    /// Returns 0 if the object was never created or its context no longer exists.
    GLuint get() const { return context_id_ == gl::context_id() ? name_ : 0; }
    explicit operator bool() const { return get() != 0; }
    void reset();

  private:
    Kind kind_ = Kind::texture;
    GLuint name_ = 0;
    int context_id_ = -1;
};

/// Returns the OpenGL name of a texture. Uploads the image first if it isn't in graphics memory.
GLuint ensure_uploaded(const Texture& texture);
/// Returns a number that identifies the texture's current image in graphics memory. Numbers are
/// never reused.
unsigned image_id(const Texture& texture);
/// Turns the mipmaps of the most recently bound texture on or off, and creates them when they are
/// first needed. Only for software rendering and `Filter::smooth`. Mipmaps are only on while the
/// image is drawn very small, because the software renderer compiles separate code for textures
/// with mipmaps.
void set_mipmaps(const Texture& texture, bool on);
/// Whether the whole image is opaque. Call `ensure_uploaded` first, because this is determined
/// during the upload.
bool is_opaque(const Texture& texture);
/// Returns the part of the area `within` that contains all its visible pixels, accurate to 16
/// pixels. Both are fractions of the image, from the lower left corner.
Rect visible_bounds(const Texture& texture, const Rect& within);
/// Graphics memory may contain only the first rows of an image. Returns the scale (x, y) and offset
/// (z, w) that convert coordinates in the whole image to coordinates in these rows.
Vec4 uv_transform(const Texture& texture);
/// Returns the size of the whole image in graphics memory, which may be half the original size.
std::pair<int, int> uploaded_size(const Texture& texture);
/// Sets whether images are drawn at full size instead of from their half-size copies. After
/// switching to full size, images that are loaded at half size are reloaded when they are next
/// drawn, one per frame.
void set_full_size_images(bool full_size);
void begin_frame();
/// Values for `with_depth` of the function below.
inline constexpr bool kWithDepth = true, kWithoutDepth = false;
/// Returns a framebuffer that draws into the texture. Software rendering is much faster without a
/// depth buffer.
GLuint framebuffer_of(const Texture& texture, bool with_depth);

}  // namespace rt::gl
