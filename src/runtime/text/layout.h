#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "runtime/text/font.h"

namespace rt {

enum class AlignX { left, centre, right };
/// `middle` and `midline` centre the lines, `baseline` centres the baselines on which they stand.
enum class AlignY { top, middle, bottom, midline, baseline };

/// A text and how it is set. Tags in it: <size=N>, <color=#RRGGBB>, <u> with their closing tags, in
/// any order, and <sprite=N>.
struct TextLook {
    std::string text;
    float font_size = 24;
    AlignX align_x = AlignX::left;
    AlignY align_y = AlignY::top;
    float line_spacing = 0;  ///< between lines, in hundredths of the font size
    bool wrap = false;       ///< breaks lines at the edge of the room; else they run past it
    bool rich = true;        ///< whether tags count

    friend bool operator==(const TextLook&, const TextLook&) = default;
};

/// Where the glyphs, pictures and underlines of a text lie. Places are in the text's own units, y
/// up, with (0, 0) in the lower left corner of the room.
struct TextShape {
    struct Spot {
        const Glyph* glyph = nullptr;
        Vec2 pen{0};  ///< on the baseline
        float scale = 1;
        std::int32_t colour = -1;  ///< 0xRRGGBB of a tag, or −1
    };
    struct Picture {
        int number = 0;
        Rect place;
    };
    struct Line {
        Rect place;
        std::int32_t colour = -1;
    };

    std::vector<Spot> glyphs;
    std::vector<Picture> pictures;
    std::vector<Line> underlines;
    Vec2 size{0};  ///< width of the longest line, height of all
};

/// The distance from one line to the next, as a share of the font size, with a `line_spacing` of 0.
inline constexpr float kLinePitch = 1.4f;

TextShape set_text(const Font& font, const TextLook& look, Vec2 room);

}  // namespace rt
