#pragma once

#include <array>
#include <cstdint>

namespace rt::FontFile {

// A baked font: Head, its glyphs by character, then width × height distances, top row first.

inline constexpr std::array<char, 8> kMark{'g', 'l', 'y', 'p', 'h', 's', '0', '1'};
inline constexpr int kAdvanceUnit = 64;  ///< parts of a pixel in which advances are counted

struct Head {
    std::array<char, 8> mark = kMark;
    std::uint32_t glyphs = 0;
    std::uint16_t width = 0, height = 0;  ///< of the picture
};

/// All but `advance` in pixels. The rectangle is that of the ink, without the margin around it.
struct Glyph {
    std::uint32_t character = 0;
    std::int16_t left = 0, top = 0;  ///< from the pen on the baseline, y up
    std::uint16_t x = 0, y = 0, width = 0, height = 0;
    std::uint16_t advance = 0;
    std::uint16_t unused = 0;
};

}  // namespace rt::FontFile
