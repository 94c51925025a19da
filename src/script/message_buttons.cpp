/*
 * Draws up to two buttons at the top right during a conversation and ties each one's rectangle to
 * a key, so a tap counts as that key and the reaction to it happens elsewhere.
 */
#include "script/message_buttons.h"

#include <string_view>

#include "input/keys.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/history.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kButtonWidth = 104, kButtonHeight = 42, kButtonTop = 8, kGap = 8, kRightEdge = 1128,
              kButtonFont = 20;

struct MessageButton {
    int column;  ///< from the right
    std::string_view label, letter;
    int key;
    bool is_highlighted = false;
};

void draw_button(GameLib& app, const MessageButton& button) {
    constexpr int kHintRight = 22, kHintBottom = 14;  // distance of the letter from the corner
    // Column 0 starts at 1128 - 112 = 1016 and column 1 at 904. `screen_ofx` then moves both out
    // to the edge of a wider screen.
    const int x = kRightEdge + app.sys->screen_ofx - (button.column + 1) * (kButtonWidth + kGap);
    const int y = kButtonTop - app.sys->screen_ofy;
    window_draw(app, x, y, kButtonWidth, kButtonHeight, kWindowPanel);
    setFont(app, kButtonFont);
    setColor(app, button.is_highlighted ? 0xffd76a : 0xffffff);
    drawString_sub(app, button.label, x + kButtonWidth / 2,
                   static_cast<float>(y + (kButtonHeight - kButtonFont) / 2), kPlain | kCentred);
    draw_key_hint(app, button.letter, button.letter, x + kButtonWidth - kHintRight,
                  y + kButtonHeight - kHintBottom);
    // Uses the panel's rectangle, so the area that reacts to a tap must change together with it.
    sys_key_req(app, button.key, x, y, kButtonWidth, kButtonHeight);
}

}  // namespace

void draw_message_buttons(GameLib& app) {
    if (can_open_history(app))
        draw_button(app, {.column = 0, .label = "履　歴", .letter = "Ｌ", .key = KEY_DIR_SOFT2});
    // Column 0 doesn't depend on this flag, so either button can appear alone, and neither moves
    // to fill a gap.
    if (!app.scr_msg_skip_disp_flg) return;
    const bool fast = get(app, saved::is_skipping_text) != 0;
    draw_button(app, {.column = 1,
                      .label = fast ? "解　除" : "倍　速",
                      .letter = "Ｒ",
                      .key = KEY_DIR_CANCEL,
                      .is_highlighted = fast});
}

}  // namespace seirinki
