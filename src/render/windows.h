#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Frames and panels put together from patterns.

/// Kinds of windows and their parts; add them up. Those marked * always have the size of their
/// pattern, whatever width and height are given.
enum WindowMode : int {
    kWindowBare = 0x1f,          ///< any of these bits: no background
    kWindowPlate = 0x20,         ///< name plate, 35 high
    kWindowWide = 0x80,          ///< panel across the screen, 5 dots wider on both sides
    kWindowMessage = 0x100,      ///< strip of the message window
    kWindowSquare2 = 0x200,      ///< *
    kWindowNoFrame = 0x3800,     ///< any of these bits: no frame
    kWindowThin = 0x4000,        ///< thin frame without background
    kWindowButton = 0x8000,      ///< button panel *
    kWindowPanel = 0x10000,      ///< the common frame with its background
    kWindowCell = 0x20000,       ///< cell of a list, 50 or 72 high *
    kWindowCellLit = 0x40000,    ///< the same, highlighted and pulsing *
    kWindowSquare = 0x80000,     ///< *
    kWindowBar = 0x100000,       ///< row of a choice
    kWindowSmallBar = 0x200000,  ///< the same, smaller
    kWindowLit = 0x800000,       ///< highlighted; its brightness pulses
    kWindowNothing = 0x1000000,
};

enum class WindowPart {
    frame,
    all,    ///< background and frame
    dense,  ///< the same with the background drawn twice, so that less shows through
    background,
    shading,  ///< the panel's shape, drawn dark as its shadow
};

/// How a window is drawn. Opacity and brightness are percent.
struct WindowLook {
    WindowPart part = WindowPart::all;
    int alpha = 100, light = 100;
};
void window_draw(GameLib& app, int x, int y, int wh, int ht, int mode, const WindowLook& look = {});

/// How a bar is drawn. Opacity and brightness are percent.
struct GaugeLook {
    int width = 0;
    int frame_width = 75;  ///< width of the frame's pattern
    int colour = 0;        ///< a row of `gage_ptn`
    int alpha = 100, light = 100;
};
/// Draws a bar that shows `num` of `num_max`.
void stat_gauge_draw_sub(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y,
                         const GaugeLook& look);
/// Nobody calls it yet.
void stat_gauge_draw(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y, int col,
                     int wh, int rgb);
/// Draws the progress bar of a long loading time, whose length `len` is 0 to 360. The screen behind
/// it is black unless a dialog is open.
void draw_gage(GameLib& app, int len);

// Nobody calls these yet; each says what it is for.

/// Draws the strip behind messages, across the whole screen.
void msg_window_draw(GameLib& app, int x, int y);

}  // namespace seirinki
