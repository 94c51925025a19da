#pragma once

#include <span>
#include <string_view>

#include "render/windows.h"

namespace seirinki {
struct GameLib;

// Windows that work as buttons. `key` is the virtual key (see input/keys.h) that is pressed when
// the player touches the window or selects it with the cursor; 0 = none.

/// Values that are added to a window's position and size to get its touch area.
struct TouchMargin {
    int x = 0, y = 0, w = 0, h = 0;
};

/// Draws a window with its shadow. The window is drawn pressed down while its key is held. A
/// darkened window (`style.brightness` below 100) only does this if `can_press_when_dark` is set.
/// Returns the offset in pixels (3 if pressed, otherwise 0) by which to move the window's contents.
int draw_win_cur_area(GameLib& app, int x, int y, int wh, int ht, int mode, int key,
                      const WindowStyle& style = {}, const TouchMargin& margin = {},
                      bool can_press_when_dark = false);

/// Draws a shortcut hint at the corner of an on-screen button: the letter of the keyboard key or
/// gamepad button that triggers it. Only visible while the player uses the keyboard or a gamepad.
/// The letters are full-width, because the narrow M looks like an N.
void draw_key_hint(GameLib& app, std::string_view keyboard, std::string_view pad, int x, int y,
                   int alpha = 100);

/// A button with a centred label.
struct KeyButton {
    int x = 0, y = 0, w = 180, h = 34;
    int key = 0;
    int idx = 0;               ///< the button's number in the menu
    int font_size = 16;        ///< font size of the label
    int csr = -1;              ///< number of the button that the cursor is on
    bool unavailable = false;  ///< greyed out; isn't drawn pressed down
    bool dimmed = false;
    bool always_highlighted = false;  ///< also shows the cursor while the player uses touch
    bool is_selectable = true;        ///< the cursor can move to it
};
void draw_ptn_key_sub(GameLib& app, std::string_view str, const KeyButton& button);

/// A question with 1 to 5 answers, in a window across the whole screen. It fades in while
/// `dialogAniTime` increases from 0 to 5.
struct AnswerWindow {
    std::span<const std::string_view> lines;
    std::span<const std::string_view> answers;
    std::span<const bool> unavailable;  ///< one flag per answer; can be shorter than `answers`
    int selected = 0;
    int first_key = -1;  ///< key of the first answer; -1 = no keys
    /// Key numbers decrease from answer to answer instead of increasing.
    bool descending_keys = false;
    int detail_colour = 0xffffff;  ///< colour of all lines but the first
};
void sel_window_draw_sub(GameLib& app, int x, int y, const AnswerWindow& question);

}  // namespace seirinki
