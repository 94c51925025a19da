/*
 * Composes windows and bars from numbered patterns, and draws gauges and a loading bar.
 * `window_draw` turns the mode and the style into a `PatternPainter` and passes it to
 * `draw_background` and then to `draw_edges`, so that the edges lie on top. Both test the mode
 * bits in a fixed order, and the first match decides if types are combined. Frames and bars
 * consist of pieces that are stretched or cut to fit, whereas gauges compute their own zoom and
 * call `draw_ptn_sub2` directly.
 */
#include "render/windows.h"

#include <algorithm>

#include "data/tables/numbers.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/pulses.h"
#include "render/shapes.h"
#include "render/text.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// The corner of a pattern that is drawn if the pattern is larger than its place.
enum class Keep { top_left, top_right, bottom_left, bottom_right };

/// Draws patterns (numbered parts of the sprite sheets, see patterns.h) with the opacity and
/// brightness of one window.
struct PatternPainter {
    GameLib& app;
    int alpha, brightness;

    void draw_at(int ptn, int x, int y) const { draw_stretched(ptn, x, y, 0, 0); }
    /// Draws a pattern stretched to a width and height. 0 = the pattern's own width or height.
    void draw_stretched(int ptn, int x, int y, int w, int h) const {
        draw(ptn, x, y, w, h, get_ptn_width(app, ptn), get_ptn_height(app, ptn), {});
    }
    /// Draws a piece of a frame. A pattern that is too small is stretched. If a pattern is too
    /// large, only the part at the corner `keep` is drawn.
    void draw_piece(int ptn, int x, int y, int w, int h, Keep keep = Keep::top_left) const {
        const int own_w = get_ptn_width(app, ptn), own_h = get_ptn_height(app, ptn);
        // A pattern 30 wide in a place 20 wide has an excess of 10 and is drawn at 100 percent. In
        // a place 60 wide the excess is 0 and the zoom is 200.
        const int excess_width = std::max(own_w - w, 0), excess_height = std::max(own_h - h, 0);
        const bool keeps_right = keep == Keep::top_right || keep == Keep::bottom_right,
                   keeps_bottom = keep == Keep::bottom_left || keep == Keep::bottom_right;
        // To keep the right or bottom side, the cut has to start later by the excess as well as
        // shrink by it. Otherwise a corner would lose its outer rim instead of its inner part.
        const CutChange cut{keeps_right ? excess_width : 0, keeps_bottom ? excess_height : 0,
                            -excess_width, -excess_height};
        // `zoom` reads 0 as the pattern's own size, so pieces without extent are left out here.
        // The edges of a frame have none if the corners already fill the window.
        if (w > 0 && h > 0) draw(ptn, x, y, w, h, own_w - excess_width, own_h - excess_height, cut);
    }

  private:
    void draw(int ptn, int x, int y, int w, int h, int cut_w, int cut_h,
              const CutChange& cut) const {
        if (w < 0 || h < 0) return;
        draw_ptn_sub2(
            app, ptn, x, y,
            {.zoom = {zoom(w, cut_w), zoom(h, cut_h)}, .alpha = alpha, .brightness = brightness},
            cut);
    }
    static float zoom(int wanted, int own) {
        // 35 pixels from a pattern of 70 give 50 percent. The test of `own` also prevents a
        // division by zero.
        return wanted == 0 || own == 0 ? 100 : static_cast<float>(wanted) * 100 / own;
    }
};

struct WindowFrame {
    int corner;  ///< width and height of the corners
    int top, bottom, left, right;
    // Clockwise, unlike the edges above. The constants below are initialised by position and
    // depend on this order.
    int top_left, top_right, bottom_right, bottom_left;
};
constexpr WindowFrame kCommonFrame{30, 100, 106, 102, 104, 99, 101, 107, 105};
constexpr WindowFrame kThinFrame{15, 530, 533, 531, 532, 526, 527, 529, 528};
constexpr WindowFrame kThinFrameLit{15, 538, 541, 539, 540, 534, 535, 537, 536};

/// A bar of three patterns side by side. The middle one is stretched.
struct Bar {
    int cap_width;  ///< width of the ends
    int left, middle, right;
};
constexpr Bar kBar{90, 238, 227, 236}, kBarLit{90, 239, 228, 237}, kSmallBar{10, 257, 258, 259};

/// The patterns of windows that consist of a single one. Some have a highlighted variant.
namespace window_pattern {
enum : int {
    panel = 103,
    cell = 155,
    lit_cell = 156,
    tall_cell = 157,
    lit_tall_cell = 158,
    button = 159,
    lit_button = 160,
    plate = 171,
    lit_plate = 172,
    square = 216,
    tall_cell_shadow = 217,
    cell_shadow = 218,
    square_2 = 219,
    message = 220,
    wide = 222,
};
}

constexpr int kTallCellHeight = 72;  ///< cells of at least this height use the tall panel

void draw_frame(const PatternPainter& painter, const WindowFrame& f, int x, int y, int w, int h) {
    // In a small window the corners shrink to half its size, so that they don't overlap. With
    // corners of 30, a width of 100 leaves 40 for the top edge, while a width of 40 gives corners
    // of 20 and no top edge.
    const int cw = std::min(f.corner, w / 2), ch = std::min(f.corner, h / 2);
    const int right = x + w - cw, low = y + h - ch;
    painter.draw_piece(f.top, x + cw, y, w - 2 * cw, ch);
    painter.draw_piece(f.bottom, x + cw, low, w - 2 * cw, ch, Keep::bottom_left);
    painter.draw_piece(f.left, x, y + ch, cw, h - 2 * ch);
    painter.draw_piece(f.right, right, y + ch, cw, h - 2 * ch, Keep::top_right);
    painter.draw_piece(f.top_left, x, y, cw, ch);
    painter.draw_piece(f.top_right, right, y, cw, ch, Keep::top_right);
    painter.draw_piece(f.bottom_right, right, low, cw, ch, Keep::bottom_right);
    painter.draw_piece(f.bottom_left, x, low, cw, ch, Keep::bottom_left);
}

void draw_bar(const PatternPainter& painter, const Bar& bar, int x, int y, int w) {
    // The middle pattern sets the height of the whole bar; the ends are cut or stretched to it.
    // With ends of 90, a bar 300 wide has a middle of 120, and a bar 120 wide has ends of 60 and
    // no middle.
    const int cap = std::min(bar.cap_width, w / 2), h = get_ptn_height(painter.app, bar.middle);
    painter.draw_piece(bar.middle, x + cap, y, w - 2 * cap, h);
    painter.draw_piece(bar.left, x, y, cap, h);
    painter.draw_piece(bar.right, x + w - cap, y, cap, h, Keep::top_right);
}

void draw_plate(const PatternPainter& painter, int mode, int x, int y, int w) {
    constexpr int kHeight = 35;
    painter.draw_stretched(mode & kWindowLit ? window_pattern::lit_plate : window_pattern::plate, x,
                           y, w, kHeight);
}

void draw_cell(const PatternPainter& painter, int mode, int x, int y, int h) {
    const bool is_tall = h >= kTallCellHeight;
    const bool is_lit = (mode & (kWindowCellLit | kWindowLit)) != 0;
    const int pattern = is_tall ? window_pattern::tall_cell : window_pattern::cell;
    const int lit_pattern = is_tall ? window_pattern::lit_tall_cell : window_pattern::lit_cell;
    painter.draw_at(is_lit ? lit_pattern : pattern, x, y);
}

void draw_background(const PatternPainter& painter, int mode, int x, int y, int w, int h) {
    const bool lit = (mode & kWindowLit) != 0;
    if (mode & kWindowBare) return;
    if (mode & kWindowPanel) {
        constexpr int kInset = 3;  // keeps the background behind the frame
        return painter.draw_stretched(window_pattern::panel, x + kInset, y + kInset, w - 2 * kInset,
                                      h - 2 * kInset);
    }
    // A height of 0 keeps the pattern's own height.
    if (mode & kWindowWide) return painter.draw_stretched(window_pattern::wide, x, y, w, 0);
    if (mode & kWindowMessage) return painter.draw_stretched(window_pattern::message, x, y, w, 0);
    if (mode & kWindowPlate) return draw_plate(painter, mode, x, y, w);
    if (mode & (kWindowCell | kWindowCellLit)) return draw_cell(painter, mode, x, y, h);
    if (mode & kWindowSquare2) return painter.draw_at(window_pattern::square_2, x, y);
    if (mode & kWindowSquare) return painter.draw_at(window_pattern::square, x, y);
    // True only if the button bit is set and all bits of `kWindowNoFrame` are clear. Types that
    // aren't tested here, such as `kWindowThin` and the bars, have no background.
    if ((mode & (kWindowButton | kWindowNoFrame)) == kWindowButton)
        painter.draw_at(lit ? window_pattern::lit_button : window_pattern::button, x, y);
}

void draw_edges(const PatternPainter& painter, int mode, int x, int y, int w, int h, bool shading) {
    constexpr int kCells = kWindowSquare2 | kWindowCell | kWindowCellLit | kWindowSquare;
    const bool lit = (mode & kWindowLit) != 0;
    // These are fewer bits than in `kWindowBare`, 0x13 against 0x1f. A mode with 0x4 or 0x8 but
    // none of the others loses its background and can still get a frame.
    if (mode & kWindowEmpty) return;
    if (mode & kWindowPlate) {
        // The background already is the complete plate. It is drawn here just as a shadow, for
        // which `window_draw` skips the background.
        if (shading) draw_plate(painter, mode, x, y, w);
        return;
    }
    if (mode & kWindowPanel) return draw_frame(painter, kCommonFrame, x, y, w, h);
    if (mode & kWindowWide) return;
    if (mode & kCells) {
        if (shading)
            painter.draw_at(h >= kTallCellHeight ? window_pattern::tall_cell_shadow
                                                 : window_pattern::cell_shadow,
                            x, y);
        return;
    }
    if (mode & kWindowNoFrame) return;
    if (mode & kWindowThin)
        return draw_frame(painter, lit ? kThinFrameLit : kThinFrame, x, y, w, h);
    if (mode & kWindowBar) return draw_bar(painter, lit ? kBarLit : kBar, x, y, w);
    if (mode & kWindowSmallBar) draw_bar(painter, kSmallBar, x, y, w);
}

}  // namespace

void window_draw(GameLib& app, int x, int y, int wh, int ht, int mode, const WindowStyle& style) {
    if (mode & kWindowNothing) return;
    const bool pulses = (mode & (kWindowCellLit | kWindowLit)) != 0;
    if (mode & kWindowWide) {
        constexpr int kOverhang = 5;  // on each side of the screen
        x -= kOverhang;
        wh += 2 * kOverhang;
    }
    // The pulse is a percentage of the requested brightness: a style of 80 and a pulse of 50 give
    // 40.
    const int brightness =
        pulses ? style.brightness * gpad_col_par_get(app) / 100 : style.brightness;
    const PatternPainter painter{app, style.alpha, brightness};
    const bool shading = style.part == WindowPart::shading;
    if (style.part != WindowPart::frame && !shading) draw_background(painter, mode, x, y, wh, ht);
    // A second background makes the first one less transparent.
    if (style.part == WindowPart::dense) draw_background(painter, mode, x, y, wh, ht);
    if (style.part != WindowPart::background) draw_edges(painter, mode, x, y, wh, ht, shading);
}

void msg_window_draw(GameLib& app, int x, int y) {
    // The strip covers the canvas plus the horizontal screen offset on both sides. Its mode has no
    // edges, so `dense` amounts to drawing the strip twice.
    constexpr int kTop = 32, kHeight = 160;
    window_draw(app, x, y + kTop, kCanvasWidth + 2 * app.sys->screen_ofx, kHeight, kWindowMessage,
                {.part = WindowPart::dense});
}

void stat_gauge_draw_sub(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y,
                         const GaugeStyle& style) {
    constexpr int kFrameOffset = -1, kFillOffset = 1;  // from (x, y), in both directions
    const GaugePatterns patterns = GDAT::gage_ptn[style.colour];
    const int fill_width = style.frame_width - 2;  // the fill is inside the frame
    // This also protects the divisions in `draw`, because `frame_width` is at least 3 from here
    // on.
    if (fill_width <= 0) return;
    const auto draw = [&](int pattern, int offset, float length, int pattern_width) {
        draw_ptn_sub2(app, pattern, x + offset, y + offset,
                      {.zoom = {length * 100 / pattern_width, 100},
                       .alpha = style.alpha,
                       .brightness = style.brightness});
    };
    draw(patterns.frame, kFrameOffset, style.width, style.frame_width);
    if (num_max < 1 || num < 1) return;
    constexpr std::int64_t kMinVisiblePercent = 4;  // percent; keeps small values visible
    // The integer division drops fractions: 1 of 200 gives 0 percent, which is raised to 4, and 50
    // of 200 gives 25.
    const std::int64_t percent =
        num == num_max ? 100 : std::max(num * 100 / num_max, kMinVisiblePercent);
    // At a width of 100 the fill has 98 pixels, and 25 percent of them are 24.5. Dividing as float
    // keeps the fraction.
    const auto length = static_cast<float>(percent * (style.width - 2)) / 100;
    draw(patterns.fill, kFillOffset, length, fill_width);
}

void stat_gauge_draw(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y, int col,
                     int wh, int rgb) {
    stat_gauge_draw_sub(app, num, num_max, x, y, {.width = wh, .colour = col, .brightness = rgb});
}

void draw_gage(GameLib& app, int len) {
    constexpr int kMaxLength = 360;
    // With an open dialog, the bar is drawn over the existing screen and without the text.
    if (!app.dialogFlg) {
        fill_screen(app, 0xff000000u);
        setColor(app, 0xffffff);
        drawStringCenter(app, "Wait a minute.", kCentreX, kCentreY);
    }
    constexpr std::uint32_t kFrameColour = 0xffffffff, kEmptyColour = 0xff000000,
                            kBarColour = 0xff0000ff;
    // The black rectangle leaves 2 pixels of the white one visible on each side as a border.
    // Painting both in each call also erases the previous bar.
    fillRectRGB(app, 384, 280, 366, 14, kFrameColour);
    fillRectRGB(app, 386, 282, 362, 10, kEmptyColour);
    // At its full length of 360 the bar ends at 748, where the black area ends too. The limit
    // keeps a larger `len` off the border.
    fillRectRGB(app, 388, 284, std::min(len, kMaxLength), 8, kBarColour);
}

}  // namespace seirinki
