#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "runtime/text/font.h"

namespace rt {

enum class AlignX { left, centre, right };
/// Returns the distance of a line from the left edge if `spare_width` is left beside it.
constexpr float line_start(AlignX align, float spare_width) {
    if (align == AlignX::left) return 0;
    return align == AlignX::centre ? spare_width / 2 : spare_width;
}
/// `middle` and `midline` mean the same: the lines of text are centred. `baseline` centres their
/// baselines.
enum class AlignY { top, middle, bottom, midline, baseline };

/// A text and its formatting. The text can contain the tags <size=N>, <color=#RRGGBB> and <u> with
/// their closing tags, in any order, and <sprite=N>.
struct StyledText {
    std::string text;
    float font_size = 24;
    AlignX align_x = AlignX::left;
    AlignY align_y = AlignY::top;
    float line_spacing = 0;  ///< extra space between lines, in hundredths of the font size
    /// Whether lines break at the edge of the available space instead of running past it.
    bool wrap = false;
    bool rich = true;  ///< whether tags are interpreted

    friend bool operator==(const StyledText&, const StyledText&) = default;
};

/// The positions of a text's glyphs, images and underlines. Positions are in the text's own units,
/// y up, with (0, 0) in the lower left corner of the available space.
struct TextLayout {
    struct PlacedGlyph {
        const Glyph* glyph = nullptr;
        Vec2 pen{0};  ///< position on the baseline
        float scale = 1;
        std::int32_t colour = -1;  ///< 0xRRGGBB from a tag, or −1
    };
    struct InlineImage {
        int index = 0;
        Rect area;
    };
    struct Underline {
        Rect area;
        std::int32_t colour = -1;
    };

    std::vector<PlacedGlyph> glyphs;
    std::vector<InlineImage> images;
    std::vector<Underline> underlines;
    Vec2 size{0};  ///< width of the longest line, total height of all lines
};

/// The distance from one line to the next, as a fraction of the font size, if `line_spacing` is 0.
inline constexpr float kLinePitch = 1.4f;

TextLayout lay_out_text(const Font& font, const StyledText& styled_text, Vec2 available_size);

}  // namespace rt
