#pragma once

#include <span>
#include <string_view>

namespace seirinki {
struct GameLib;

// Windows that can be pressed. `key` is the touch key that they register (input/keys.h), 0 for
// none.

/// A button with its label; `idx` is its number in the menu and `csr` where the cursor stands.
struct KeyButton {
    int x = 0, y = 0, w = 180, h = 34;
    int key = 0;
    int idx = 0, csr = 0;
    bool unavailable = false;  ///< grey, and it doesn't sink
    bool dimmed = false;
    bool always_lit = false;  ///< shows the cursor also when the game is played by touch
    bool in_menu = true;      ///< the cursor can walk to it
};
void draw_ptn_key_sub(GameLib& app, std::string_view str, const KeyButton& button);

/// A window that sinks while its key is held. The result is how far it sank: 3 or 0.
struct PressArea {
    int x = 0, y = 0, w = 0, h = 0;  ///< how much the touched place differs from the window
};
int draw_win_cur_area(GameLib& app, int x, int y, int wh, int ht, int mode, int backDraw,
                      int rgb_alpha, int alpha, int key, const PressArea& grown = {},
                      bool always_sinks = false);

/// A question across the screen with up to 13 answers; it opens with `dialogAniTime` from 0 to 5.
struct Question {
    std::span<const std::string_view> lines;
    std::span<const std::string_view> answers;
    std::span<const bool> unavailable;  ///< by answer; may be empty
    int selected = 0;
    int first_key = -1;       ///< touch key of the first answer, -1 for none
    bool keys_fall = false;   ///< the following answers have lower keys
    int line_colour = 0xffffff;  ///< of all lines but the first
};
void sel_window_draw_sub(GameLib& app, int x, int y, const Question& question);

}  // namespace seirinki
