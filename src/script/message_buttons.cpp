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

void draw_button(GameLib& app, int column, std::string_view label, std::string_view letter, int key,
                 bool highlighted) {
    const int x = kRightEdge + app.sys->screen_ofx - (column + 1) * (kButtonWidth + kGap);
    const int y = kButtonTop - app.sys->screen_ofy;
    window_draw(app, x, y, kButtonWidth, kButtonHeight, kWindowPanel);
    setFont(app, kButtonFont);
    setColor(app, highlighted ? 0xffd76a : 0xffffff);
    drawString_sub(app, label, x + kButtonWidth / 2,
                   static_cast<float>(y + (kButtonHeight - kButtonFont) / 2), kPlain | kCentred);
    draw_key_hint(app, letter, letter, x + kButtonWidth - 22, y + kButtonHeight - 14);
    sys_key_req(app, key, x, y, kButtonWidth, kButtonHeight);
}

}  // namespace

void draw_message_buttons(GameLib& app) {
    if (can_open_history(app)) draw_button(app, 0, "履　歴", "Ｌ", KEY_DIR_SOFT2, false);
    if (!app.scr_msg_skip_disp_flg) return;
    const bool fast = get(app, saved::is_skipping_text) != 0;
    draw_button(app, 1, fast ? "解　除" : "倍　速", "Ｒ", KEY_DIR_CANCEL, fast);
}

}  // namespace seirinki
