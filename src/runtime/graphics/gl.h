#pragma once

#include <epoxy/gl.h>

#include <string>
#include <utility>

#include "runtime/math.h"

namespace rt {
class Texture;
}

// What the files of this folder share. Colours in graphics memory are multiplied by their opacity,
// so that filtering leaves no dark edges.
namespace rt::gl {

/// The number of the context that is current on this thread; 0 while there is none.
int context();
/// A new number for a context that was just made current.
int new_context();
void set_context(int number);

enum class Kind { texture, buffer, vertex_array, framebuffer, renderbuffer, sampler, program };

/// Of the graphics chip, or of the software that draws in its place.
std::string chip_name();
/// Whether a graphics chip draws. Software can do all the same, but some of it at ten times the
/// cost.
bool has_chip();
/// From here on software draws all that a chip would.
void draw_as_chip(bool on);

/// Something in graphics memory. It is given back with its owner, unless its context went before.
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

/// The texture's name, with its picture in graphics memory.
GLuint name_of(const Texture& texture);
/// Of what graphics memory has of it: no other picture ever gets the same.
unsigned number_of(const Texture& texture);
/// Only for software, and the picture bound last: whether it is shown so small that it takes the
/// smaller copies that `Filter::smooth` wants. They are made then; all others are drawn as if there
/// were none, because software compiles a way of drawing of its own for pictures that have some.
void let_shrink(const Texture& texture, bool on);
/// Whether nothing shines through the picture. Only known once it has a name.
bool is_opaque(const Texture& texture);
/// The smallest part of an area of the picture, from its lower left corner on, that has all that
/// shows there.
Rect shown_part(const Texture& texture, const Rect& within);
/// Scale and shift that lead from places in the whole picture to those in the rows that graphics
/// memory has of it.
Vec4 kept_rows(const Texture& texture);
/// Width and height in graphics memory, of the whole picture.
std::pair<int, int> size_of(const Texture& texture);
/// Whether pictures are shown finer than their copies of half the size; one that comes into sight
/// is then read anew, one in a frame.
void want_fine_pictures(bool fine);
void begin_frame();
/// A framebuffer that draws into the texture. The one without a depth buffer is much faster in
/// software.
GLuint framebuffer_of(const Texture& texture, bool with_depth);

}  // namespace rt::gl
