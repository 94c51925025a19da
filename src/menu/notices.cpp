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
#include "say/system.h"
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
            } else if (!board.shown.hold) {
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
    window_draw(app, kX, kY, kWidth, kHeight, kWindowPanel, {.alpha = opacity});
    draw_ptn_sub2(app, kWheel, kX + 8, kY + 7,
                  {.zoom = Vec2(50), .turn = wheel_turn, .alpha = opacity});
    draw_ptn_sub2(app, kDisk, kX + kWidth - 42, kY + 7, {.zoom = Vec2(50), .alpha = opacity});
    setColor(app, 0xffffff, 255 * opacity / 100);
    drawString_sub(app, "セーブ中", kX + 56, kY + 13, kPlain);
}

constexpr std::string_view kSign = "NotifySaveNow", kDark = "FillRect", kThanks = "ThanksDialog";
constexpr Vec2 kThanksFrom{568, 700}, kThanksAt{568, 320};
constexpr float kThanksSeconds = 2;

void fade_sign(GameLib& app, std::string_view name, int opacity, float seconds) {
    reqImgCtrl(app, name, {.alp = opacity, .rgb = 0}, seconds);
}

void light_sign(GameLib& app, std::string_view name, int opacity) {
    if (!getClassImgCtrl(app, name)) fade_sign(app, name, 0, 0);
    fade_sign(app, name, opacity, kSignFade);
}

void draw_thanks(GameLib& app, const ImgCtrl& sign) {
    constexpr int kWidth = 420, kTall = 72, kTextHeight = 18;
    const int opacity = static_cast<int>(100 * sign.color.a);
    const int x = static_cast<int>(sign.pos.x), y = static_cast<int>(sign.pos.y);
    window_draw(app, x - kWidth / 2, y - kTall / 2, kWidth, kTall, kWindowPanel,
                {.part = WindowPart::dense, .alpha = opacity});
    setColor(app, 0xffe6a0, 255 * opacity / 100);
    drawStringCenter(app, say::thank_you, x, y - kTextHeight / 2);
}

}  // namespace

void notify_ctrl_init(GameLib& app) { app.sys->notices = {}; }

void notify_ctrl(GameLib& app) {
    step_notice(app);
    if (app.sys->notices.step != NoticeStep::idle) draw_notice(app);
}

bool notice_waits(const GameLib& app) {
    const NoticeBoard& board = app.sys->notices;
    return board.step == NoticeStep::show && board.frames_left == 0 && board.shown.hold;
}

void let_notice_go(GameLib& app) { app.sys->notices.shown.hold = false; }

void requestNotifySaveNow(GameLib& app, bool darkens) {
    light_sign(app, kSign, 100);
    if (darkens) light_sign(app, kDark, 50);
    app.sys->notices.saving = kSignSeconds;
}

void ctrlNotifySaveNow(GameLib& app, float seconds) {
    float& left = app.sys->notices.saving;
    if (left <= 0) return;
    left -= seconds;
    const ImgCtrl *sign = getClassImgCtrl(app, kSign), *dark = getClassImgCtrl(app, kDark);
    if (left <= 0 || !sign) {
        left = 0;
        offImgCtrl(app, kSign);
        return offImgCtrl(app, kDark);
    }
    if (left <= kSignFade && sign->alpDst == 100) {
        fade_sign(app, kSign, 0, left);
        if (dark) fade_sign(app, kDark, 0, left);
    }
    draw_on_top(app, [&] {
        if (dark) fill_screen(app, dark->GetRGBA());
        draw_saving(app, static_cast<int>(100 * sign->color.a));
    });
}

void thank_for_stones(GameLib& app) {
    reqImgCtrl(app, kThanks, {.pos = kThanksFrom}, 0);
    reqImgCtrl(app, kThanks, {.pos = kThanksAt}, kThanksSeconds);
}

void ctrl_thanks(GameLib& app) {
    const ImgCtrl* sign = getClassImgCtrl(app, kThanks);
    if (!sign) return;
    const bool leaves = sign->alpDst == 0;
    if (leaves && sign->color.a <= 0) return offImgCtrl(app, kThanks);
    // Fade the thank-you message out as soon as it has arrived. It slows down so much on the way
    // that it seems to stand still before it arrives.
    if (!leaves && sign->pos == kThanksAt)
        reqImgCtrl(app, kThanks, {.pos = kThanksAt, .alp = 0}, kSignFade);
    draw_on_top(app, [&] { draw_thanks(app, *sign); });
}

}  // namespace seirinki
