#include "core/system_dialog.h"

#include <algorithm>
#include <utility>

#include "core/list_cursor.h"
#include "core/phases.h"
#include "field/map/map_drawing.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/backdrop.h"
#include "menu/item_use.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/message_drawing.h"
#include "script/text_pass.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTapKey = 34;
constexpr int kNextArrow = 141;
constexpr int kOpeningFrames = 5;
constexpr int kGold = 0xffd622, kWhite = 0xffffff;

/// Returns the vertical offset of the text, which makes room for the lines below it.
int text_offset(const GameLib& app) {
    if (app.diaSubStr.empty()) return 0;
    return app.dia_sub_str[0].empty() ? -14 : -28;
}

void draw_main_line(GameLib& app, int x, int y, int style) {
    if (app.diaCodeDrawFlg) {
        _code_drawString2(app, app.diaStr, x, y, kWhite, style == kCentred, 0);
    } else {
        drawString_sub(app, app.diaStr, static_cast<float>(x), static_cast<float>(y), style);
    }
}

void draw_lines(GameLib& app, int left, int top, int style, int alpha) {
    constexpr int kLineHeight = 28, kTitleY = 201, kTextFont = 24, kDefaultFont = 18;
    const auto x = static_cast<float>(left), y = static_cast<float>(top);
    setFont(app, kTextFont);
    setColor(app, kWhite, alpha);
    draw_main_line(app, left, top, style);
    drawString_sub(app, app.diaSubStr, x, y + kLineHeight, style);
    if (app.dia_sub_str_col_num != -1)
        setColor(app, app.dia_sub_str_col_num == 0 ? kGold : kWhite, alpha);
    drawString_sub(app, app.dia_sub_str[0], x, y + 2 * kLineHeight, style);
    drawString_sub(app, app.dia_sub_str[1], x, y + 3 * kLineHeight, style);
    setColor(app, kWhite, alpha);
    drawString_sub(app, app.diaTtlStr, kCentreX, kTitleY, kCentred);
    setFont(app, kDefaultFont);
}

/// Draws the paused game behind the message box: the map, the layers above it, and an open menu or
/// shop.
void draw_game_behind(GameLib& app) {
    if (app.gamPha == kPhaseField) gctrl_v2_ctrl_draw(app);
    // The bits of an open menu are also drawing bits.
    app.cptDrw |= app.mnuFlg;
    cock_disp(app);
}

void draw_box(GameLib& app) {
    constexpr int kTop = 220, kHeight = 216, kTextY = 314;
    const gameSystem& sys = *app.sys;
    constexpr int kShadeAlpha = 229, kOpaque = 255;
    const int opening_frames = app.dialogAniTime;
    const int percent = opening_frames * 100 / kOpeningFrames,
              text_alpha = opening_frames * kOpaque / kOpeningFrames;
    back_mesh_draw(app, opening_frames * kShadeAlpha / kOpeningFrames);
    window_draw(app, -sys.screen_ofx, kTop, 2 * sys.screen_ofx + kCanvasWidth, kHeight, kWindowWide,
                {.alpha = percent});
    constexpr int kFirstFramedKind = 4;
    const bool has_frame = app.dialogFlg >= kFirstFramedKind;
    if (has_frame)
        window_draw(app, 0, kTop, kCanvasWidth, kHeight, kWindowPanel, {.alpha = percent});
    draw_ptn_sub2(app, kNextArrow, 990, 366 + app.curMov, {.alpha = percent});
    if (app.msgIcon == -1)
        return draw_lines(app, kCentreX, kTextY + text_offset(app), kCentred, text_alpha);
    constexpr int kIconWidth = 30, kLowIconY = 358;
    const int x = kCentreX - (kIconWidth + str_getWidth(app, app.diaStr)) / 2;
    const bool has_low_icon = sys.dialog_draw_out == 2;
    const int icon_y = has_low_icon ? kLowIconY : kTextY;
    draw_ptn_sub2(app, app.msgIcon, static_cast<float>(x), static_cast<float>(icon_y),
                  {.zoom = Vec2(40), .alpha = percent});
    draw_lines(app, x + kIconWidth, kTextY, kPlain, text_alpha);
}

/// Draws only the text on a black screen, because there is no window to draw yet while the game is
/// starting.
void draw_on_black(GameLib& app) {
    fill_screen(app, 0xff000000);
    constexpr int kTextFont = 24, kTextY = 314, kOpaque = 255;
    setFont(app, kTextFont);
    int width = std::max(str_getWidth(app, app.diaStr), str_getWidth(app, app.diaSubStr));
    for (const std::string& line : app.dia_sub_str)
        width = std::max(width, str_getWidth(app, line));
    draw_lines(app, std::max(0, kCanvasWidth - width) / 2, kTextY + text_offset(app), kPlain,
               kOpaque);
}

/// Restores the soft key labels from before the message box opened.
void restore_soft_keys(GameLib& app) {
    app.sftKeyChg = std::exchange(app.sftKeyNum, 0);
    app.sftKeyChg2 = std::exchange(app.sftKeyNum2, 0);
}

/// In the menu of a party member, puts the cursor back on the selected member.
void restore_member_cursor(GameLib& app) {
    app.selVec = kGrid;
    app.selXlen = 1;
    app.selLoopMode = 0;
    app.selMax = app.player_max;
    app.selNum = app.selUse < app.player_max ? app.selUse : 0;
}

void close_dialog(GameLib& app) {
    constexpr int kMemberMenu = 0x80000;
    app.diaCodeDrawFlg = false;
    app.diaSubStr.clear();
    app.diaTtlStr.clear();
    app.dia_sub_str.fill({});
    app.dia_sub_str_col_num = -1;
    app.msgIcon = -1;
    app.dialogFlg = 0;
    app.joy_wait = 5;
    app.sysTim = app.diaTim;
    if (app.gamPha == kPhaseField) app.not_flip_cnt = 2;
    restore_soft_keys(app);
    if (app.mnuFlg & kMemberMenu) return restore_member_cursor(app);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    continue_item_use(app);
}

}  // namespace

bool drawDialog(GameLib& app) {
    if (!app.dialogFlg) return false;
    ++app.diaTim;
    if (app.gamPha == kPhaseBoot) {
        draw_on_black(app);
    } else {
        draw_game_behind(app);
        draw_box(app);
    }
    const gameSystem& sys = *app.sys;
    sys_key_req(app, kTapKey, -sys.screen_ofx, -sys.screen_ofy, sys.screen_width,
                sys.screen_height);
    // The menu key closes the box too, because it may have opened the box, or the box may explain
    // why no menu can be opened now.
    const bool confirmed =
        (app.joyTrg & (kSelect | kSoftKey1)) || (app.joyOldOffTrg & key_bits(kTapKey));
    if (app.dialogAniTime >= kOpeningFrames && confirmed) close_dialog(app);
    return true;
}

}  // namespace seirinki
