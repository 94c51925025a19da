#pragma once

#include <span>
#include <string_view>

#include "render/windows.h"

namespace seirinki {
struct GameLib;

// Windows that can be pressed. `key` is the key that they register for fingers and the cursor
// (input/keys.h), 0 for none.

/// How much the place that answers a finger differs from the window.
struct TouchMargin {
    int x = 0, y = 0, w = 0, h = 0;
};

/// A window with its shadow, which sinks while its key is held and it is bright, or whenever it is
/// held with `always_sinks`. The result is how far it sank, 3 or 0, for what is drawn on it.
int draw_win_cur_area(GameLib& app, int x, int y, int wh, int ht, int mode, int key,
                      const WindowLook& look = {}, const TouchMargin& margin = {},
                      bool always_sinks = false);

/// Whoever uses keys or a pad sees which one presses a button: its letter, at a corner of it.
/// It is written in full width, for the narrow M looks like an N.
void draw_key_letter(GameLib& app, std::string_view keyboard, std::string_view pad, int x, int y,
                     int alpha = 100);

/// A button with its label in the middle.
struct KeyButton {
    int x = 0, y = 0, w = 180, h = 34;
    int key = 0;
    int idx = 0;               ///< its number in the menu
    int letters = 16;          ///< their size
    int csr = -1;              ///< the number that the cursor is on
    bool unavailable = false;  ///< grey; it doesn't sink
    bool dimmed = false;
    bool always_lit = false;  ///< shows the cursor also while the game is played by touch
    bool in_menu = true;      ///< the cursor can walk to it
};
void draw_ptn_key_sub(GameLib& app, std::string_view str, const KeyButton& button);

/// A question across the screen with 1 to 13 answers. It opens with `dialogAniTime` from 0 to 5.
struct AnswerWindow {
    std::span<const std::string_view> lines;
    std::span<const std::string_view> answers;
    std::span<const bool> unavailable;  ///< by answer; may be shorter
    int selected = 0;
    int first_key = -1;            ///< of the first answer; -1 for no keys
    bool keys_fall = false;        ///< each further answer has the key below, not above
    int further_lines = 0xffffff;  ///< colour of all lines but the first
};
void sel_window_draw_sub(GameLib& app, int x, int y, const AnswerWindow& question);

}  // namespace seirinki
