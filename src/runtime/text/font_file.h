#pragma once

#include <cstdint>

// How a baked font lies on the disk: a header, its glyphs, then the atlas, a byte a pixel, top row
// first. Little-endian, as every machine we run on.

namespace rt::font_file {

inline constexpr std::uint32_t kMark = 0x31464453;  // "SDF1"

struct Header {
    std::uint32_t mark = kMark;
    std::uint32_t glyphs = 0;
    std::uint32_t width = 0, height = 0;  ///< of the atlas
    float size = 0, spread = 0;           ///< in atlas pixels
};

struct Glyph {
    std::uint32_t character = 0;
    float bearing_x = 0, bearing_y = 0, advance = 0;  ///< shares of the font size
    std::uint16_t x = 0, y = 0, width = 0, height = 0;
};

}  // namespace rt::font_file
