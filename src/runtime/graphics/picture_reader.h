#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/graphics/opacity.h"
#include "runtime/texture.h"

// Turns the file of a picture into what graphics memory wants: bottom row first, colours multiplied
// by their opacity.

namespace rt {

inline constexpr std::size_t kHead = 64, kToEnd = std::string::npos;  ///< bytes read from a file

/// Multiplies a colour by its opacity.
inline void thin(Rgba8& pixel) {
    if (pixel.a == 255) return;
    for (std::uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) {
        *part = static_cast<std::uint8_t>((*part * pixel.a + 127) / 255);
    }
}

/// The bytes of a picture's file. Unless `fine`, only those up to the end of its copy of half the
/// size, if it has one.
struct PngBytes {
    PngBytes(const PictureFile& file, bool fine);
    std::span<const std::byte> wanted() const { return half ? half_of_png(whole) : whole; }

    std::vector<std::byte> whole;
    bool half = false;
};

/// The size of a texture, and the pieces of a picture from which it is put together.
struct Wanted {
    int width = 0, height = 0;
    std::vector<PicturePiece> pieces{};  ///< sorted by their upper edge; none for the whole picture
};

struct ReadPicture {
    int width = 0, height = 0;
    std::unique_ptr<Rgba8[]> rows{};  ///< none when only `decode_png` can read it
    bool half = false, blue_first = false;
    Opacity opacity{};
};
ReadPicture read_whole(const PngBytes& png, const Wanted& wanted, bool blue_first);
/// Calls `read_whole` from a background thread. A damaged picture has no rows.
ReadPicture read_beside(const PngBytes& png, const Wanted& wanted, bool blue_first);

/// Reads the next rows of a picture; the last of them comes first in `rows`.
void read_rows(PngRows& picture, int count, Rgba8* rows, Opacity& opacity);

/// Makes an image of the wanted pieces of a picture.
Image joined(const Image& picture, const Wanted& wanted);

}  // namespace rt
