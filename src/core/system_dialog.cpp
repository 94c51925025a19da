#include "core/system_dialog.h"

#include <algorithm>

#include "core/phases.h"
#include "input/keys.h"
#include "input/masks.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kTapKey = 34;
constexpr int kNextArrow = 141;
constexpr int kOpeningFrames = 5;
constexpr int kGold = 0xffd622, kWhite = 0xffffff;

/// How far the lines move up to make room for those below them.
int lines_up(const GameLib& app) {
    if (app.diaSubStr.empty()) return 0;
    return app.dia_sub_str[0].empty() ? -14 : -28;
}

void draw_lines(GameLib& app, float x, int style, int alpha) {
    const float top = static_cast<float>(314 + lines_up(app));
    setFont(app, 24);
    setColor(app, kWhite, alpha);
    drawString_sub(app, app.diaStr, x, top, style);
    drawString_sub(app, app.diaSubStr, x, top + 28, style);
    if (app.dia_sub_str_col_num != -1)
        setColor(app, app.dia_sub_str_col_num == 0 ? kGold : kWhite, alpha);
    drawString_sub(app, app.dia_sub_str[0], x, top + 56, style);
    drawString_sub(app, app.dia_sub_str[1], x, top + 84, style);
    setColor(app, kWhite, alpha);
    drawString_sub(app, app.diaTtlStr, 568, 201, kCentred);
    setFont(app, 18);
}

void draw_box(GameLib& app) {
    const gameSystem& sys = *app.sys;
    const int opened = app.dialogAniTime;
    const int percent = opened * 20;
    window_draw(app, -sys.screen_ofx, 220, 2 * sys.screen_ofx + 1136, 216, kWindowWide, 1, 100,
                percent);
    draw_ptn_sub2(app, kNextArrow, 990, 366 + app.curMov, 100, 100, 0, percent, 100);
    sys_key_req(app, kTapKey, -sys.screen_ofx, 64 - sys.screen_ofy, sys.screen_width,
                2 * sys.screen_ofy + 576);

    float x = 568;
    int style = kCentred;
    if (app.msgIcon != -1) {
        x = 568 - static_cast<float>(str_getWidth(app, app.diaStr) + 30) / 2;
        draw_ptn_sub2(app, app.msgIcon, x, 314, 40, 40, 0, 100, 100);
        x += 30;
        style = kPlain;
    }
    draw_lines(app, x, style, opened * 51);
}

/// While the game boots there is no window to draw yet.
void draw_on_black(GameLib& app) {
    fillRectRGB(app, 0, 0, 1136, 640, 0xff000000);
    setFont(app, 24);
    const int width = std::max(str_getWidth(app, app.diaStr), str_getWidth(app, app.diaSubStr));
    draw_lines(app, static_cast<float>(1136 - width) / 2, kPlain, 255);
}

void close(GameLib& app) {
    app.diaCodeDrawFlg = false;
    app.diaSubStr.clear();
    app.diaTtlStr.clear();
    app.dia_sub_str.fill({});
    app.dia_sub_str_col_num = app.dia_str_col_num = -1;
    app.msgIcon = -1;
    app.dialogFlg = 0;
    app.joy_wait = 5;
    app.sysTim = app.diaTim;
    if (app.gamPha == kPhaseField) app.not_flip_cnt = 2;
    snd_req_sub(app, sound::confirm, kChannelEffect);
}

}  // namespace

bool drawDialog(GameLib& app) {
    if (!app.dialogFlg) return false;
    ++app.diaTim;
    app.gamPha == kPhaseBoot ? draw_on_black(app) : draw_box(app);
    const bool confirmed = (app.joyTrg & kSelect) || (app.joyOldOffTrg & key_bits(kTapKey));
    if (app.dialogAniTime >= kOpeningFrames && confirmed) close(app);
    return true;
}

}  // namespace seirinki
