#pragma once

#include <array>
#include <cstdint>

namespace rt::FontFile {

// The format of a baked font: a `Header`, then one `Glyph` per character, sorted by character, then
// the distance fields in the same order. Each distance field includes its margin and starts with
// the top row.

inline constexpr std::array<char, 8> kMagic{'g', 'l', 'y', 'p', 'h', 's', '0', '2'};
inline constexpr int kAdvanceUnit = 64;  ///< advances are stored in units of 1/64 pixel

struct Header {
    std::array<char, 8> magic = kMagic;
    std::uint32_t glyph_count = 0;
};

/// All fields except `advance` are in pixels. The size is that of the ink without its margin. It is
/// 0 for spaces, which have no distance field.
struct Glyph {
    std::uint32_t character = 0;
    std::int16_t left = 0, top = 0;  ///< from the pen position on the baseline, y up
    std::uint16_t width = 0, height = 0;
    std::uint16_t advance = 0;
    std::uint16_t unused = 0;
};

}  // namespace rt::FontFile
