/*
 * Stacks drawing in layers, and shows a message in a window over the darkened screen.
 * `dialog_style_msg_draw` dims through `back_mesh_draw`, which starts a new layer first, so the
 * window, icon and text that follow lie on top. It also requests the key that `IsFinishDialog`
 * looks for in `joyTrg`, so both need the same `key`.
 */
#include "menu/backdrop.h"

#include <algorithm>

#include "input/keys.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDimAlpha = 229, kOpeningFrames = 5;

}  // namespace

void begin_next_layer(GameLib& app) {
    constexpr bool kAlsoIfEmpty = true;
    constexpr int kSkippedLayers = 0;
    const gameSystem& sys = *app.sys;
    req_flush(app, kAlsoIfEmpty, kSkippedLayers);  // advances `cam_layer`
    // The zoom is looked up after the flush; before it, `cam_layer` would still select the zoom of
    // the previous layer.
    g2d_req_init(app, sys.layer_zoom[sys.cam_layer], kCurrentLayer);
}

void back_mesh_draw(GameLib& app, int alpha) {
    begin_next_layer(app);
    // The clamp keeps alpha within the top byte: 150 gives 0x96000000.
    const auto black = static_cast<std::uint32_t>(std::clamp(alpha, 0, 255)) << 24;  // 0xAARRGGBB
    fill_screen(app, black);
}

void dialog_style_msg_draw(GameLib& app, std::string_view str, int key) {
    constexpr int kNextArrow = 141, kTopBar = 64;
    constexpr int kWindowY = 240, kWindowHeight = 220, kTextY = kWindowY + 101;
    constexpr int kArrowX = 902, kArrowY = kWindowY + 186;
    constexpr int kIconY = kTextY - 3, kIconWidth = 30;  // with the gap between icon and text
    const gameSystem& sys = *app.sys;
    // Some calls take alpha up to 255, others a percentage. At `dialogAniTime` 2, alpha is 2 * 229
    // / 5 = 91 and the percentage 35.
    const int alpha = app.dialogAniTime * kDimAlpha / kOpeningFrames, percent = alpha * 100 / 255;
    back_mesh_draw(app, alpha);
    window_draw(app, -sys.screen_ofx, kWindowY, 2 * sys.screen_ofx + kCanvasWidth, kWindowHeight,
                kWindowWide, {.alpha = percent});
    setColor(app, 0xffffff, alpha);
    const bool has_icon = app.msgIcon != -1;
    if (!has_icon) {
        drawString_sub(app, str, kCentreX, kTextY, kCentred);
    } else {
        // Centres icon and text as one block: a text 200 wide starts its icon 115 left of the
        // centre.
        const float left = kCentreX - static_cast<float>(str_getWidth(app, str) + kIconWidth) / 2;
        draw_ptn_sub2(app, app.msgIcon, left, kIconY, {.zoom = Vec2(40), .alpha = percent});
        drawString_sub(app, str, left + kIconWidth, kTextY, kPlain);
    }
    if (app.selectWait <= 0)
        draw_ptn_sub2(app, kNextArrow, kArrowX, kArrowY + app.curMov, {.alpha = percent});
    if (!key) return;
    // The whole area below the top bar presses the key.
    sys_key_req(app, key, -sys.screen_ofx, kTopBar - sys.screen_ofy, sys.screen_width,
                sys.screen_height - kTopBar);
}

bool IsFinishDialog(const GameLib& app, int key) {
    return app.joyTrg & (key_bits(key) | kSoftKey1 | kSelect);
}

}  // namespace seirinki
