/*
 * Draws the round soft keys for one frame and records their presses as flags in the system's work
 * data. The right button appears if a screen asked for it or if the open menu's first soft key
 * needs it; the left one only comes along with the right one. The flags are only set here, so a
 * press stays recorded until other code resets it.
 */
#include "menu/soft_keys.h"

#include <cmath>
#include <numbers>
#include <string_view>
#include <utility>

#include "input/buttons.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/text.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

struct RoundButton {
    int x, icon;
    std::string_view caption;
    int key;
    bool mirrored = false;
};
// The back and next buttons share place, icon and key. They differ only in caption and mirroring,
// so a press looks the same for both.
constexpr RoundButton kBackButton{1046, 38, "戻　る", KEY_DIR_SOFT1};
constexpr RoundButton kNextButton{1046, 38, "次　へ", KEY_DIR_SOFT1, true};
constexpr RoundButton kTitleButton{20, 80, "タイトル", KEY_DIR_SOFT2};

/// Draws a round button. Its icon shrinks while the button is held. `brightness` is in
/// percent.
void MenuSoftButtonDraw(GameLib& app, const RoundButton& button, int brightness) {
    constexpr int kDiscImage = 235, kSize = 72, kTop = 538;
    // The key area keeps its full 72 by 72 size while the icon and the caption shrink.
    sys_key_req(app, button.key, button.x, kTop, kSize, kSize);
    const bool is_pressed = IsKeyOshikomi(app, button.key);
    const int scale = is_pressed ? 56 : 70;
    const auto x = static_cast<float>(button.x);
    draw_ptn_sub2(app, kDiscImage, x, kTop, {.brightness = brightness});
    // This flag is shared state. It is set after the disc and cleared right after the icon, so
    // that nothing else is drawn mirrored.
    auto& mirrored = app.sys->shared_data.sprite_hanten_flg;
    mirrored = button.mirrored;
    constexpr int kFontSize = 18, kPressedFontSize = 14, kCaptionY = kTop + 60;
    draw_ptn_center(app, button.icon, x + kSize / 2, kTop + (is_pressed ? 12 : 6),
                    {.zoom = Vec2(scale), .brightness = brightness});
    mirrored = 0;
    setColor(app, 0xffffff);
    setFont(app, is_pressed ? kPressedFontSize : kFontSize);
    app.huti_col = 0x101430;
    drawString_sub(app, button.caption, x + kSize / 2, kCaptionY, kCentred | kOutlined);
    setFont(app, kFontSize);
}

constexpr int kFullBrightness = 100;

/// Returns a brightness that slowly falls by 16 percent and rises again.
int pulsing_brightness(const GameLib& app) {
    // The remainder runs from 0 to 90 and is doubled, so one pulse takes 182 steps of `sysTim`. At
    // 90 degrees the sine is 1 and the brightness is 84.
    const int degrees = app.sysTim / 2 % 91 * 2;  // from 0 to 180
    return kFullBrightness - static_cast<int>(16 * std::sin(degrees * std::numbers::pi / 180));
}

/// Whether an open menu needs the back button, which means that its first soft key
/// (`KEY_DIR_SOFT1`) is labelled "back" or "cancel".
bool menu_needs_back_button(const GameLib& app) {
    constexpr int kBackName = 2, kCancelName = 3;
    const int name = app.c_menu_return[0];
    return app.mnuFlg != 0 && (name == kBackName || name == kCancelName);
}

}  // namespace

void SoftKeyDraw(GameLib& app) {
    gameSystem& sys = *app.sys;
    // Reading the request also clears it, so a screen has to ask again for each frame. This
    // happens before the menu check, so no request is left over.
    const bool is_requested = std::exchange(sys.wk.menu_soft_key_draw_onetime, false);
    if (!is_requested && !menu_needs_back_button(app)) return;
    draw_above_screens(app, [&] {
        const bool is_next_button = app.isSoftKeyRetMojiNext || app.ChartDrawFlg;
        MenuSoftButtonDraw(app, is_next_button ? kNextButton : kBackButton,
                           pulsing_brightness(app));
        if (app.joyTrg & kSoftKey1) sys.wk.menu_soft_key_button = true;
        // Leaves only the lambda. Without the title button, its key isn't checked either.
        if (!sys.wk.menu_soft_key_draw_title) return;
        MenuSoftButtonDraw(app, kTitleButton, kFullBrightness);
        if (app.joyTrg & kSoftKey2 || IsButtonDownSoftKey(app, soft_key::to_title))
            sys.wk.menu_soft_key_title = true;
    });
}

}  // namespace seirinki
