#include "menu/notices.h"

#include <algorithm>
#include <utility>

#include "render/colours.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/tweened_images.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

using NoticeStep = NoticeBoard::Step;

constexpr int kHeight = 80, kTitleHeight = 46, kMessageHeight = 34, kMargin = 16;
constexpr int kRest = 20, kSpeed = 20, kFrames = 110;
constexpr float kSignSeconds = 1, kSignFade = 0.25f;
constexpr int kTitleFont = 28, kMessageFont = 24, kDrawnFont = 18;

void show_next(GameLib& app) {
    NoticeBoard& board = app.sys->notices;
    board.shown = std::move(board.waiting.front());
    board.waiting.pop_front();
    setFont(app, kTitleFont);
    const int title = str_getWidth(app, board.shown.title);
    setFont(app, kMessageFont);
    board.width = std::max(title, str_getWidth(app, board.shown.message)) + 2 * kMargin;
    board.y = -kHeight;
    board.frames_left = kFrames;
    board.step = NoticeStep::slide_in;
}

void step_notice(GameLib& app) {
    NoticeBoard& board = app.sys->notices;
    if (board.step == NoticeStep::idle && !board.waiting.empty()) board.step = NoticeStep::next;
    if (board.step == NoticeStep::next) show_next(app);
    switch (board.step) {
        case NoticeStep::slide_in:
            board.y = std::min(board.y + kSpeed, kRest);
            if (board.y == kRest) board.step = NoticeStep::show;
            break;
        case NoticeStep::show:
            if (board.frames_left > 0) {
                --board.frames_left;
            } else if (!board.shown.hold || app.sys->touch_pos_x[0] != -1) {
                board.step = board.waiting.empty() ? NoticeStep::slide_out : NoticeStep::next;
            }
            break;
        case NoticeStep::slide_out:
            board.y -= kSpeed;
            if (board.y <= -kHeight) board.step = NoticeStep::idle;
            break;
        default:
            break;
    }
}

void draw_line(GameLib& app, const std::string& text, int y, int colour) {
    const int middle = kPictureWidth / 2;
    setColor(app, 0);
    drawStringCenter(app, text, middle + 1, y + 1);
    setColor(app, colour);
    drawStringCenter(app, text, middle, y);
}

void draw_notice(GameLib& app) {
    const NoticeBoard& board = app.sys->notices;
    const int x = (kPictureWidth - board.width) / 2, y = board.y, w = board.width;
    fillRectRGB(app, x, y, w, kHeight, 0xD20A0A0A);
    const int font = setFont(app, kDrawnFont);
    setColor(app, 0x303030);
    _drawRect(app, x + 1, y + 1, w - 2, kHeight - 2);
    setColor(app, 0);
    _drawRect(app, x, y, w, kHeight);
    draw_line(app, board.shown.title, y + (kTitleHeight - 24) / 2, 0xC0A0E0);
    draw_line(app, board.shown.message, y + kTitleHeight + (kMessageHeight - 18) / 2 - 2, 0xE0E0E0);
    setFont(app, font);
}

void draw_saving(GameLib& app, int opacity) {
    constexpr int kX = 8, kY = 582, kWidth = 216, kHeight = 46, kDisk = 53, kWheel = 80;
    const int wheel_turn = app.sysTim % 36 * 10;
    window_draw(app, kX, kY, kWidth, kHeight, kWindowPanel, 1, 100, opacity);
    draw_ptn_sub2(app, kWheel, kX + 8, kY + 7, 50, 50, 0, opacity, 100, {}, wheel_turn);
    draw_ptn_sub2(app, kDisk, kX + kWidth - 42, kY + 7, 50, 50, 0, opacity, 100);
    setColor(app, 0xffffff, 255 * opacity / 100);
    drawString_sub(app, "セーブ中", kX + 56, kY + 13, kPlain);
}

constexpr std::string_view kSign = "NotifySaveNow";

void fade_sign(GameLib& app, int opacity, float seconds) {
    reqImgCtrl(app, kSign, {.alp = opacity}, seconds);
}

}  // namespace

void notify_ctrl_init(GameLib& app) { app.sys->notices = {}; }

void notify_ctrl(GameLib& app) {
    step_notice(app);
    if (app.sys->notices.step != NoticeStep::idle) draw_notice(app);
}

void requestNotifySaveNow(GameLib& app) {
    float& left = app.sys->notices.saving;
    if (left <= 0) fade_sign(app, 0, 0);
    fade_sign(app, 100, kSignFade);
    left = kSignSeconds;
}

void ctrlNotifySaveNow(GameLib& app, float seconds) {
    float& left = app.sys->notices.saving;
    if (left <= 0) return;
    left -= seconds;
    const ImgCtrl* sign = getClassImgCtrl(app, kSign);
    if (left <= 0 || !sign) {
        left = 0;
        return offImgCtrl(app, kSign);
    }
    if (left <= kSignFade && sign->alpDst == 100) fade_sign(app, 0, left);
    draw_on_top(app, [&] { draw_saving(app, static_cast<int>(100 * sign->color.a)); });
}

}  // namespace seirinki
