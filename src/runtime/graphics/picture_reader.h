#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/graphics/opacity.h"
#include "runtime/texture.h"

// From the file of a picture to what graphics memory wants: bottom row first, colours multiplied by
// their opacity.

namespace rt {

inline constexpr std::size_t kHead = 64, kToEnd = std::string::npos;  ///< bytes of a file

/// Multiplies a colour by its opacity.
inline void thin(Rgba8& pixel) {
    if (pixel.a == 255) return;
    for (std::uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) {
        *part = static_cast<std::uint8_t>((*part * pixel.a + 127) / 255);
    }
}

/// The bytes of a picture, or of its copy of half the size where that is enough.
struct PngBytes {
    PngBytes(const PictureFile& file, bool fine);
    std::span<const std::byte> wanted() const { return half ? half_of_png(whole) : whole; }

    std::vector<std::byte> whole;
    bool half = false;
};

/// What a texture wants of a picture.
struct Wanted {
    int width = 0, height = 0;
    std::vector<PicturePiece> pieces{};  ///< by their upper edge; none for all of it
};

struct ReadPicture {
    int width = 0, height = 0;
    std::unique_ptr<Rgba8[]> rows{};  ///< none when it has to be read in another way
    bool half = false, blue_first = false;
    Opacity opacity{};
};
ReadPicture read_whole(const PngBytes& png, const Wanted& wanted, bool blue_first);
/// The same for a thread beside the game. A damaged picture has no rows.
ReadPicture read_beside(const PngBytes& png, const Wanted& wanted, bool blue_first);

/// Reads the next rows of a picture; the last of them comes first in `rows`.
void read_rows(PngRows& picture, int count, Rgba8* rows, Opacity& opacity);

/// Puts pieces of a picture where they belong.
Image joined(const Image& picture, const Wanted& wanted);

}  // namespace rt
