#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/graphics/opacity.h"
#include "runtime/texture.h"

// Converts image files to the format used in graphics memory: bottom row first, colours multiplied
// by their opacity.

namespace rt {

/// Number of bytes to read from a file: only the start with the header, or all of them.
inline constexpr std::size_t kHead = 64, kToEnd = std::string::npos;

/// Multiplies a colour by its opacity.
inline void thin(Rgba8& pixel) {
    if (pixel.a == 255) return;
    for (std::uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) {
        *part = static_cast<std::uint8_t>((*part * pixel.a + 127) / 255);
    }
}

/// The bytes of an image file. Unless `fine`, this reads only up to the end of the half-size copy,
/// if the file has one.
struct PngBytes {
    PngBytes(const PictureFile& file, bool fine);
    std::span<const std::byte> wanted() const { return half ? half_of_png(whole) : whole; }

    std::vector<std::byte> whole;
    bool half = false;
};

/// The size of a texture, and the pieces of an image from which it is assembled.
struct Wanted {
    int width = 0, height = 0;
    /// Sorted by their upper edge; empty to use the whole image.
    std::vector<PicturePiece> pieces{};
};

struct ReadPicture {
    int width = 0, height = 0;
    std::unique_ptr<Rgba8[]> rows{};  ///< null if only `decode_png` can read the image
    bool half = false, blue_first = false;
    Opacity opacity{};
};
ReadPicture read_whole(const PngBytes& png, const Wanted& wanted, bool blue_first);
/// Like `read_whole`, but for calls from background threads: only three of them read images at the
/// same time, and the others wait. The result has no rows if the image is corrupted.
ReadPicture read_beside(const PngBytes& png, const Wanted& wanted, bool blue_first);

/// Reads the next `count` rows of an image and stores them in `rows` in reverse order, last row
/// first.
void read_rows(PngRows& picture, int count, Rgba8* rows, Opacity& opacity);

/// Assembles an image from the wanted pieces of `picture`.
Image joined(const Image& picture, const Wanted& wanted);

}  // namespace rt
