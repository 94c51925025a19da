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
    smooth,  ///< linear, with mipmaps for images drawn below their size
};

/// A white image of which only the opacity is stored, top row first. It takes a quarter of the
/// memory.
struct OpacityImage {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> opacity;
};

/// A rectangle of an opacity-only image, positioned from the top left.
struct OpacityPart {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<std::uint8_t> opacity{};
};
/// Returns the parts that were added to an image since the last call, or all parts if `all`.
using OpacityPartSource = std::function<std::vector<OpacityPart>(bool all)>;

/// A rectangle of one image and its position in another, in pixels from the top left.
struct ImagePiece {
    int x = 0, y = 0, width = 0, height = 0;
    int to_x = 0, to_y = 0;
};

/// Returns the bytes of a PNG file, or at least the first `max_size` of them. May be called several
/// times.
using PngSource = std::function<std::vector<std::byte>(std::size_t max_size)>;

/// An image for drawing. Its coordinates run from (0, 0) at the bottom left to (1, 1) at the top
/// right. It can be created and changed without a window, and is uploaded to graphics memory when
/// it is first drawn.
class Texture {
  public:
    explicit Texture(Image image, Filter filter = Filter::linear);
    explicit Texture(OpacityImage image, Filter filter = Filter::linear);
    /// Creates an opacity-only texture that is filled from the top while it is in use, for example
    /// for a font. Graphics memory only contains the rows needed so far.
    Texture(int width, int height, OpacityPartSource parts);
    /// Creates a texture from a PNG file. The file is only decoded when the texture is first drawn
    /// or its pixels are read. Throws std::runtime_error if the file is not a PNG image. If it
    /// turns out to be corrupted later, the texture is transparent. A PNG file can also contain a
    /// copy of the image at half the size (`half_size_png`). Software rendering in a small window
    /// uses this copy.
    explicit Texture(PngSource file, Filter filter = Filter::linear);
    /// Creates a texture from pieces of a PNG image. All numbers in the pieces must be even, so
    /// that they also work with the half-size copy.
    Texture(PngSource file, int width, int height, std::vector<ImagePiece> pieces);
    /// Creates a texture that a camera can draw into. It keeps its content between frames.
    static std::shared_ptr<Texture> create_render_target(int width, int height,
                                                         Filter filter = Filter::linear);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    /// Starts reading an image file in the background. If the texture is drawn before that is
    /// finished, drawing waits. Has no effect until the first frame of the program is drawn.
    void read_in_background();
    /// Permanently turns off reading in the background. Needed in processes that fork, because a
    /// child process only has the thread that called fork.
    static void disable_background_reading();
    /// Frees the graphics memory of a texture from a file until it is drawn again. Returns false if
    /// it has no graphics memory or isn't from a file.
    bool release_memory();

    /// Whether graphics memory contains only the half-size copy.
    bool is_halved() const;

    int width() const { return width_; }
    int height() const { return height_; }
    Filter filter() const { return filter_; }
    void set_filter(Filter filter);

    /// Returns the current image. Opacity-only textures can't be read.
    Image read() const;

    struct Memory;  ///< the texture's data in graphics memory
    Memory& memory() const { return *memory_; }

  private:
    Texture(std::pair<int, int> size, Filter filter);

    int width_;
    int height_;
    Filter filter_;
    std::unique_ptr<Memory> memory_;
};

}  // namespace rt
