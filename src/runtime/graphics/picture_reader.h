#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/graphics/opacity_map.h"
#include "runtime/texture.h"

// Converts image files to the format used in graphics memory: bottom row first, colours multiplied
// by their opacity.

namespace rt {

/// Number of bytes to read from a file: only the start with the header, or all of them.
inline constexpr std::size_t kHeaderSize = 64, kWholeFile = std::string::npos;

/// Multiplies a colour by its opacity.
inline void premultiply(Rgba8& pixel) {
    if (pixel.a == 255) return;
    for (std::uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b}) {
        *channel = static_cast<std::uint8_t>((*channel * pixel.a + 127) / 255);
    }
}

/// The bytes of an image file. Unless `full_size`, this reads only up to the end of the half-size
/// copy, if the file has one.
struct PngBytes {
    PngBytes(const PngSource& read_file, bool full_size);
    std::span<const std::byte> image_bytes() const {
        return is_half_size ? half_size_png(file_bytes) : file_bytes;
    }

    std::vector<std::byte> file_bytes;
    bool is_half_size = false;
};

/// The size of a texture, and the pieces of an image from which it is assembled.
struct TextureLayout {
    int width = 0, height = 0;
    /// Sorted by their upper edge; empty to use the whole image.
    std::vector<ImagePiece> pieces{};
};

struct DecodedImage {
    int width = 0, height = 0;
    std::unique_ptr<Rgba8[]> pixels{};  ///< null if only `decode_png` can read the image
    bool is_half_size = false, blue_first = false;
    OpacityMap opacity{};
};
DecodedImage decode_image(const PngBytes& png, const TextureLayout& layout, bool blue_first);
/// Like `decode_image`, but for calls from background threads: only three of them read images at
/// the same time, and the others wait. The result has no rows if the image is corrupted.
DecodedImage decode_when_slot_free(const PngBytes& png, const TextureLayout& layout,
                                   bool blue_first);

/// Reads the next `count` rows of an image and stores them in `rows` in reverse order, last row
/// first.
void read_rows(PngRowReader& reader, int count, Rgba8* rows, OpacityMap& opacity);

/// Assembles an image from the wanted pieces of `image`.
Image assemble_image(const Image& image, const TextureLayout& layout);

}  // namespace rt
