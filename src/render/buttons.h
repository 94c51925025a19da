#pragma once

#include <span>
#include <string_view>

#include "render/windows.h"

namespace seirinki {
struct GameLib;

// Windows that can be pressed. `key` is the virtual key that a window registers for touches and the
// cursor (input/keys.h), 0 for none.

/// Added to a window's position and size to get the area that reacts to touches.
struct TouchMargin {
    int x = 0, y = 0, w = 0, h = 0;
};

/// Draws a window with its shadow. While its key is held the window sinks, but only at full
/// brightness (`look.light` 100) unless `always_sinks` is set. Returns by how many dots it sank, 3
/// or 0, so that its contents can be moved along.
int draw_win_cur_area(GameLib& app, int x, int y, int wh, int ht, int mode, int key,
                      const WindowLook& look = {}, const TouchMargin& margin = {},
                      bool always_sinks = false);

/// Draws the letter of the key or pad button that presses a button on the screen, at a corner of
/// that button. It only appears while the player uses the keyboard or a pad. The letters are
/// full-width, because the narrow M looks like an N.
void draw_key_letter(GameLib& app, std::string_view keyboard, std::string_view pad, int x, int y,
                     int alpha = 100);

/// A button with its label in the middle.
struct KeyButton {
    int x = 0, y = 0, w = 180, h = 34;
    int key = 0;
    int idx = 0;               ///< the button's number in the menu
    int letters = 16;          ///< size of the label's letters
    int csr = -1;              ///< number of the button that the cursor is on
    bool unavailable = false;  ///< shown in grey; doesn't sink when pressed
    bool dimmed = false;
    bool always_lit = false;  ///< shows the cursor also while the game is played by touch
    bool in_menu = true;      ///< the cursor can move to it
};
void draw_ptn_key_sub(GameLib& app, std::string_view str, const KeyButton& button);

/// A question with 1 to 13 answers, in a window across the whole screen. It fades in while
/// `dialogAniTime` goes from 0 to 5.
struct AnswerWindow {
    std::span<const std::string_view> lines;
    std::span<const std::string_view> answers;
    std::span<const bool> unavailable;  ///< by answer; may be shorter than `answers`
    int selected = 0;
    int first_key = -1;      ///< key of the first answer; -1 for no keys
    bool keys_fall = false;  ///< each further answer takes the next lower key, not the next higher
    int further_lines = 0xffffff;  ///< colour of all lines but the first
};
void sel_window_draw_sub(GameLib& app, int x, int y, const AnswerWindow& question);

}  // namespace seirinki
