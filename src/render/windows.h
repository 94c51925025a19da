#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Frames and panels that are composed of patterns.

/// Types and parts of windows, which can be combined. Types with a fixed size always have the size
/// of their pattern and ignore the given width and height. Only list cells use the height, to
/// choose one of two patterns.
enum WindowMode : int {
    kWindowBare = 0x1f,          ///< any of these bits: no background
    kWindowEmpty = 0x13,         ///< any of these bits: neither background nor frame
    kWindowPlate = 0x20,         ///< name plate, 35 high
    kWindowWide = 0x80,          ///< panel across the screen, 10 wider than requested
    kWindowMessage = 0x100,      ///< strip of the message window
    kWindowSquare2 = 0x200,      ///< a single pattern; fixed size
    kWindowNoFrame = 0x3800,     ///< any of these bits: no frame
    kWindowThin = 0x4000,        ///< thin frame without background
    kWindowButton = 0x8000,      ///< button panel; fixed size
    kWindowPanel = 0x10000,      ///< the common frame with its background
    kWindowCell = 0x20000,       ///< cell of a list, 50 or 72 high; fixed size
    kWindowCellLit = 0x40000,    ///< highlighted and pulsing cell of a list; fixed size
    kWindowSquare = 0x80000,     ///< a single pattern; fixed size
    kWindowBar = 0x100000,       ///< row of a choice
    kWindowSmallBar = 0x200000,  ///< smaller row of a choice
    kWindowLit = 0x800000,       ///< highlighted; its brightness pulses
    kWindowNothing = 0x1000000,
};

enum class WindowPart {
    frame,
    all,    ///< background and frame
    dense,  ///< like `all`, but the background is drawn twice to make it less transparent
    background,
    shading,  ///< the panel's shape in a dark colour, used as its shadow
};

/// How a window is drawn. Opacity and brightness are in percent.
struct WindowStyle {
    WindowPart part = WindowPart::all;
    int alpha = 100, brightness = 100;
};
void window_draw(GameLib& app, int x, int y, int wh, int ht, int mode,
                 const WindowStyle& style = {});

/// How a gauge is drawn. Opacity and brightness are in percent.
struct GaugeStyle {
    int width = 0;
    int frame_width = 75;  ///< width of the frame's pattern
    int colour = 0;        ///< a row of `gage_ptn`
    int alpha = 100, brightness = 100;
};
/// Draws a gauge that shows `num` as a fraction of `num_max`.
void stat_gauge_draw_sub(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y,
                         const GaugeStyle& style);
/// Not called yet.
void stat_gauge_draw(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y, int col,
                     int wh, int rgb);
/// Draws the progress bar for long loading times. `len` is its length from 0 to 360. The screen
/// behind it is black unless a dialog is open.
void draw_gage(GameLib& app, int len);

// Not called yet: the function below.

/// Draws the background strip for messages across the whole screen.
void msg_window_draw(GameLib& app, int x, int y);

}  // namespace seirinki
