#pragma once

#include <array>
#include <cstdint>

namespace rt::FontFile {

// The format of a baked font: a `Head`, a `Glyph` for each character, sorted by character, then in
// the same order the distances of each, margin included, top row first.

inline constexpr std::array<char, 8> kMark{'g', 'l', 'y', 'p', 'h', 's', '0', '2'};
inline constexpr int kAdvanceUnit = 64;  ///< advances are counted in 1/64 of a pixel

struct Head {
    std::array<char, 8> mark = kMark;
    std::uint32_t glyphs = 0;
};

/// All but `advance` in pixels. The size is that of the ink, without the margin around it; 0 for
/// spaces, which have no distances.
struct Glyph {
    std::uint32_t character = 0;
    std::int16_t left = 0, top = 0;  ///< from the pen on the baseline, y up
    std::uint16_t width = 0, height = 0;
    std::uint16_t advance = 0;
    std::uint16_t unused = 0;
};

}  // namespace rt::FontFile
