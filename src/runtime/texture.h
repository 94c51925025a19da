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
    smooth,  ///< linear, with smaller copies for pictures that are shown smaller than they are
};

/// A white picture of which only the opacity is kept, top row first: a quarter of the memory.
struct Mask {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> opacity;
};

/// Part of such a picture, from its top left.
struct OpacityPart {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<std::uint8_t> opacity{};
};
/// Gives what has come to a picture since the last time, or all that it has, again.
using OpacityParts = std::function<std::vector<OpacityPart>(bool again)>;

/// Part of one picture and where it lies in another, in pixels from the top left.
struct PicturePiece {
    int x = 0, y = 0, width = 0, height = 0;
    int to_x = 0, to_y = 0;
};

/// Gives the bytes of a PNG picture, as often as it is asked, or at least its first `most`.
using PictureFile = std::function<std::vector<std::byte>(std::size_t most)>;

/// A picture for drawing. Its coordinates run from (0, 0) at the bottom left to (1, 1) at the top
/// right. It can be made and changed without any window; the graphics memory gets it when it is
/// first drawn.
class Texture {
  public:
    explicit Texture(Image image, Filter filter = Filter::linear);
    explicit Texture(Mask mask, Filter filter = Filter::linear);
    /// The same for one that fills up from its top while it is in use. Graphics memory only has the
    /// rows that are needed so far.
    Texture(int width, int height, OpacityParts parts);
    /// A PNG picture that is only read when it is first drawn or looked at. Throws
    /// std::runtime_error when it is none; one that turns out to be damaged shows nothing. Where
    /// software draws into a small window, its copy of half the size is enough.
    explicit Texture(PictureFile file, Filter filter = Filter::linear);
    /// One that is put together from pieces of such a picture, as `bake` makes them. Their numbers
    /// are even, for the sake of the smaller copy.
    Texture(PictureFile file, int width, int height, std::vector<PicturePiece> pieces);
    /// A texture that a camera can draw into. It keeps its picture between frames.
    static std::shared_ptr<Texture> target(int width, int height, Filter filter = Filter::linear);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    /// Begins to read such a picture beside the game; whoever draws it waits for the rest.
    void read_ahead();
    /// From now on nothing is read beside the game: a process that splits takes one thread along.
    static void read_in_turn();
    /// Gives back the graphics memory of such a picture until it is drawn again; false when it has
    /// none.
    bool let_go();

    /// Whether graphics memory only has its copy of half the size.
    bool is_halved() const;

    int width() const { return width_; }
    int height() const { return height_; }
    Filter filter() const { return filter_; }
    void set_filter(Filter filter);

    /// What it shows now. Pictures of opacity only can't be read.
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
