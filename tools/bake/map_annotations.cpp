/*
 * Draws shapes, text and other pictures onto a picture's cairo surface. Cairo keeps its settings
 * between calls, so the functions set colour and line width before they stroke, and those that
 * move, scale or clip do so between `cairo_save` and `cairo_restore`.
 */
#include "bake/map_annotations.h"

namespace bake {

namespace {

/// Replaces full-width letters, which the font lacks, by plain ones. Full-width letters have the
/// same order as ASCII. In UTF-8, they have three bytes: 0xef, then 0xbc or 0xbd, and one from 0x80
/// to 0xbf.
std::string to_narrow_letters(const std::string& text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Returns 0 after the end, so a letter that is cut off there doesn't match. The cast is
        // needed because 0xef would be negative in a signed `char`.
        const auto at = [&](std::size_t n) {
            return n < text.size() ? static_cast<unsigned char>(text[n]) : 0;
        };
        if (at(i) != 0xef || at(i + 1) < 0xbc || at(i + 1) > 0xbd) {
            plain += text[i];
            continue;
        }
        // 0xbc starts at the space and 0xbd 64 characters later: "Ａ" is ef bc a1 and gives 32 + 0
        // + 33 = 65, which is "A".
        plain += static_cast<char>(' ' + (at(i + 1) - 0xbc) * 64 + at(i + 2) - 0x80);
        i += 2;
    }
    return plain;
}

}  // namespace

void Pen::draw_frame(double x, double y, double width, double height, const Colour& colour,
                     double opacity) const {
    // Cairo centres a line on its path, so the path is moved inwards by half the line's width.
    constexpr double kLineWidth = 2;
    // The outline is completely inside the area.
    cairo_rectangle(cairo(), x + kLineWidth / 2, y + kLineWidth / 2, width - kLineWidth,
                    height - kLineWidth);
    cairo_set_source_rgba(cairo(), colour.red, colour.green, colour.blue, opacity);
    // Keeps the path for the outline, which is drawn over the edge of the fill.
    cairo_fill_preserve(cairo());
    cairo_set_source_rgb(cairo(), colour.red, colour.green, colour.blue);
    cairo_set_line_width(cairo(), kLineWidth);
    cairo_stroke(cairo());
}

void Pen::draw_line(double x, double y, double to_x, double to_y, const Colour& colour,
                    double width) const {
    cairo_move_to(cairo(), x, y);
    cairo_line_to(cairo(), to_x, to_y);
    cairo_set_source_rgba(cairo(), colour.red, colour.green, colour.blue, .6);
    cairo_set_line_width(cairo(), width);
    cairo_stroke(cairo());
}

void Pen::draw_text(double x, double y, const std::string& text, const Colour& colour,
                    double size) const {
    cairo_select_font_face(cairo(), "M PLUS 2", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(cairo(), size);
    // Cairo expects the baseline here, so the text is moved down by its size.
    cairo_move_to(cairo(), x, y + size);
    cairo_text_path(cairo(), to_narrow_letters(text).c_str());
    cairo_set_source_rgba(cairo(), 0, 0, 0, .85);
    cairo_set_line_width(cairo(), 3);
    cairo_set_line_join(cairo(), CAIRO_LINE_JOIN_ROUND);
    // The dark outline comes first, so that the fill covers its inner half and the letters keep
    // their shape.
    cairo_stroke_preserve(cairo());
    cairo_set_source_rgb(cairo(), colour.red, colour.green, colour.blue);
    cairo_fill(cairo());
}

void Pen::draw_picture(const Picture& other, double x, double y, double scale) const {
    cairo_save(cairo());
    // Moving before scaling keeps `x` and `y` in the units of the target.
    cairo_translate(cairo(), x, y);
    cairo_scale(cairo(), scale, scale);
    cairo_set_source_surface(cairo(), other.surface(), 0, 0);
    cairo_paint(cairo());
    cairo_restore(cairo());
}

void Pen::draw_picture_part(const Picture& other, int left, int top, int size, double x, double y,
                            double scale) const {
    cairo_save(cairo());
    cairo_rectangle(cairo(), x, y, size * scale, size * scale);
    cairo_clip(cairo());
    // Shifts the whole picture so that the part's corner lands on `x`, `y`; the clip hides the
    // rest. With left = 32, scale = .5 and x = 100, the picture starts at 84, and its column 32 at
    // 84 + 16 = 100.
    draw_picture(other, x - left * scale, y - top * scale, scale);
    cairo_restore(cairo());
}

}  // namespace bake
