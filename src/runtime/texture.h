#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "runtime/image.h"

namespace rt {

enum class Filter {
    nearest,
    linear,
    smooth,  ///< linear, with smaller copies (mipmaps) for pictures shown below their size
};

/// A white picture of which only the opacity is kept, top row first: a quarter of the memory.
struct Mask {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> opacity;
};

/// A rectangle of a picture of opacity only, placed from its top left.
struct OpacityPart {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<std::uint8_t> opacity{};
};
/// Returns the parts that were added to a picture since the last call, or all of its parts if
/// `again`.
using OpacityParts = std::function<std::vector<OpacityPart>(bool again)>;

/// A rectangle of one picture and its place in another, in pixels from the top left.
struct PicturePiece {
    int x = 0, y = 0, width = 0, height = 0;
    int to_x = 0, to_y = 0;
};

/// Returns the bytes of a PNG picture, or at least the first `most` of them. It may be called
/// several times.
using PictureFile = std::function<std::vector<std::byte>(std::size_t most)>;

/// A picture for drawing. Its coordinates run from (0, 0) at the bottom left to (1, 1) at the top
/// right. It can be made and changed without any window; the graphics memory gets it when it is
/// first drawn.
class Texture {
  public:
    explicit Texture(Image image, Filter filter = Filter::linear);
    explicit Texture(Mask mask, Filter filter = Filter::linear);
    /// A texture of opacity only that is filled from its top while it is in use, such as a font's.
    /// Graphics memory only has the rows that are needed so far.
    Texture(int width, int height, OpacityParts parts);
    /// A PNG picture that is only read when it is first drawn or its pixels are asked for. Throws
    /// std::runtime_error when the file is no PNG picture; one that turns out to be damaged shows
    /// nothing. When software draws into a small window, the file's copy of half the size is used.
    explicit Texture(PictureFile file, Filter filter = Filter::linear);
    /// A texture that is put together from pieces of a PNG picture of the kind that the tool `bake`
    /// makes. All numbers of the pieces are even, so that they also fit the copy of half the size.
    Texture(PictureFile file, int width, int height, std::vector<PicturePiece> pieces);
    /// A texture that a camera can draw into. It keeps its picture between frames.
    static std::shared_ptr<Texture> target(int width, int height, Filter filter = Filter::linear);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    /// Starts reading a picture's file in the background. If the picture is drawn earlier, drawing
    /// waits for the rest.
    void read_ahead();
    /// Turns reading in the background off for good, for processes that fork: a child only has the
    /// thread that forked.
    static void read_in_turn();
    /// Frees the graphics memory of a picture from a file until it is drawn again. Returns false
    /// when it has none.
    bool let_go();

    /// Whether graphics memory only has its copy of half the size.
    bool is_halved() const;

    int width() const { return width_; }
    int height() const { return height_; }
    Filter filter() const { return filter_; }
    void set_filter(Filter filter);

    /// The picture as it is now. Textures of opacity only can't be read.
    Image read() const;

    struct Memory;  ///< the part in graphics memory
    Memory& memory() const { return *memory_; }

  private:
    Texture(std::pair<int, int> size, Filter filter);

    int width_;
    int height_;
    Filter filter_;
    std::unique_ptr<Memory> memory_;
};

}  // namespace rt
