#include "menu/cockpit.h"

#include <cmath>
#include <numbers>

#include "field/actors/field_buttons.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "input/masks.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/text.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Names of the left soft key that lead back.
constexpr int kBackName = 2, kCancelName = 3;

/// A round button in the lower right corner, over all screens.
void draw_back_button(GameLib& app) {
    constexpr int kTopLayer = 9, kDisc = 235, kArrow = 38, kSize = 72, kX = 1046, kY = 538;
    req_flush(app, true, 0);
    g2d_req_init(app, app.sys->layer_zoom[app.sys->cam_layer], kTopLayer);

    const bool held = IsKeyOshikomi(app, KEY_DIR_SOFT1);
    const float size = held ? 64 : 80, shift = held ? 5 : 0;
    const float pulse = static_cast<float>(app.sysTim / 2 % 91) / 90 * std::numbers::pi_v<float>;
    const int brightness = 100 - static_cast<int>(16 * std::sin(pulse));
    const bool onwards = app.isSoftKeyRetMojiNext || app.ChartDrawFlg;
    draw_ptn_sub2(app, kDisc, kX, kY, 100, 100, 0, 100, brightness);
    draw_ptn_sub2(app, kArrow, kX + 9 + shift, kY + 3 + shift, size, size, 0, 100, brightness);
    setFont(app, held ? 14 : 18);
    setColor(app, 0xffffff);
    app.huti_col = 0;
    drawString_sub(app, onwards ? "次　へ" : "戻　る", kX + kSize / 2, kY + 52,
                   kCentred | kOutlined);
    setFont(app, 18);
    sys_key_req(app, KEY_DIR_SOFT1, kX, kY, kSize, kSize);
}

}  // namespace

void SoftKeyDraw(GameLib& app) {
    Wk& wk = app.sys->wk;
    const bool asked = wk.menu_soft_key_draw;
    const int label = app.c_menu_return[0];
    const bool menu = app.mnuFlg != 0 && (label == kBackName || label == kCancelName);
    wk.menu_soft_key_draw_onetime = asked;
    if (!asked && !menu) return;
    draw_back_button(app);
    // Some screens ask for presses themselves.
    if (asked && app.joyTrg & kSoft1) wk.menu_soft_key_button = true;
}

void cock_waku_draw(GameLib& app) {
    FieldBtnDraw(app);
    SoftKeyDraw(app);
}

}  // namespace seirinki
