#pragma once

#include <epoxy/gl.h>

#include <string>
#include <utility>

#include "runtime/math.h"

namespace rt {
class Texture;
}

// OpenGL helpers that the files of this folder share. Colours in graphics memory are multiplied by
// their opacity, so that filtering leaves no dark edges.
namespace rt::gl {

/// The number of the OpenGL context that is current on this thread; 0 while there is none.
int context();
/// A new number for a context that was just made current.
int new_context();
void set_context(int number);

enum class Kind { texture, buffer, vertex_array, framebuffer, renderbuffer, sampler, program };

/// Name of the graphics chip, or of the software that draws in its place.
std::string chip_name();
/// Whether a graphics chip draws. Software can do everything that a chip can, but some of it takes
/// ten times as long.
bool has_chip();
/// Sets whether software draws everything as a graphics chip would.
void draw_as_chip(bool on);

/// Owns an OpenGL object, such as a texture or a buffer. Deletes it in the end, unless its context
/// is gone by then.
class Name {
  public:
    Name() = default;
    explicit Name(Kind kind);
    Name(Kind kind, GLuint name) : kind_(kind), name_(name), context_(gl::context()) {}
    Name(Name&& other) noexcept { *this = std::move(other); }
    Name& operator=(Name&& other) noexcept;
    ~Name() { reset(); }

    /// 0 when it was never made or when its context is gone.
    GLuint get() const { return context_ == gl::context() ? name_ : 0; }
    explicit operator bool() const { return get() != 0; }
    void reset();

  private:
    Kind kind_ = Kind::texture;
    GLuint name_ = 0;
    int context_ = -1;
};

/// The OpenGL name of a texture. Brings its picture into graphics memory first if it isn't there.
GLuint name_of(const Texture& texture);
/// A number for the picture that graphics memory has of the texture. No other picture ever gets the
/// same one.
unsigned number_of(const Texture& texture);
/// Switches the smaller copies (mipmaps) of the texture that was bound last on or off, and makes
/// them when they are first needed. Only for software rendering and `Filter::smooth`. They are only
/// on while the picture is shown very small, because software compiles separate code for pictures
/// that have such copies.
void let_shrink(const Texture& texture, bool on);
/// Whether the picture is opaque everywhere. Only known after `name_of`.
bool is_opaque(const Texture& texture);
/// The smallest part of the area `within` that holds everything visible there. Both are shares of
/// the picture, from its lower left corner.
Rect shown_part(const Texture& texture, const Rect& within);
/// Scale (x, y) and shift (z, w) from coordinates in the whole picture to those in the rows that
/// graphics memory has of it.
Vec4 kept_rows(const Texture& texture);
/// Width and height that the whole picture has in graphics memory, which may be half its own.
std::pair<int, int> size_of(const Texture& texture);
/// Sets whether pictures are drawn at full size instead of from their copies of half the size. If
/// so, pictures that are halved now are read again when they are next drawn, one in each frame.
void want_fine_pictures(bool fine);
void begin_frame();
/// A framebuffer that draws into the texture. Without a depth buffer, it is much faster in
/// software.
GLuint framebuffer_of(const Texture& texture, bool with_depth);

}  // namespace rt::gl
