#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Frames and panels put together from patterns. `rgb_alpha` (brightness) and `alpha` are percent.

/// Parts of a window; add them up. Those marked * have a size of their own.
enum WindowMode : int {
    kWindowBare = 0x1f,          ///< any of these bits: no background
    kWindowPlate = 0x20,         ///< name plate, 35 high
    kWindowWide = 0x80,          ///< panel across the screen, 5 dots wider on both sides
    kWindowMessage = 0x100,      ///< strip of the message window
    kWindowSquare2 = 0x200,      ///< *
    kWindowNoFrame = 0x3800,     ///< any of these bits
    kWindowThin = 0x4000,        ///< thin frame without background
    kWindowButton = 0x8000,      ///< button panel *
    kWindowPanel = 0x10000,      ///< the common frame with its background
    kWindowCell = 0x20000,       ///< cell of a list, 50 or 72 high *
    kWindowCellLit = 0x40000,    ///< the same as the cursor's; it pulses *
    kWindowSquare = 0x80000,     ///< *
    kWindowBar = 0x100000,       ///< row of a choice
    kWindowSmallBar = 0x200000,  ///<
    kWindowLit = 0x800000,       ///< highlighted, and it pulses with the cursor
    kWindowNothing = 0x1000000,
};

/// `backDraw`: 0 frame only, 1 background and frame, 2 background twice, 3 background only, 4 the
/// shading that lies over a pressed or shadowed panel.
void window_draw(GameLib& app, int x, int y, int wh, int ht, int mode, int backDraw = 1,
                 int rgb_alpha = 100, int alpha = 100);

/// A bar that shows `num` of `num_max`, `wh` dots wide. `b_scale` is the width of its frame pattern
/// at 100 percent.
void stat_gauge_draw_sub(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y,
                         int col, int b_scale, int wh, int alpha, int rgb);
/// Nobody calls it yet.
void stat_gauge_draw(GameLib& app, std::int64_t num, std::int64_t num_max, int x, int y, int col,
                     int wh, int rgb);
/// The bar of a long load, 0 to 360, on a black screen unless a dialog is open.
void draw_gage(GameLib& app, int len);

// Nobody calls these yet; each says what it is for.

/// The strip behind messages, across the whole screen.
void msg_window_draw(GameLib& app, int x, int y);

}  // namespace seirinki
