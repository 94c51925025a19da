/*
 * Shows three things that don't depend on each other: queued notices, the "saving" sign and the
 * thank-you message. Notices go through the steps in `app.sys->notices`, counted in frames: they
 * slide in, stay, and slide out or give way to the next. The other two borrow named image controls
 * as animated values: a request sets a target, and the function called in each frame reads the
 * present opacity or position, draws with it and removes the control at the end.
 */
#include "menu/notices.h"

#include <algorithm>
#include <utility>

#include "messages/system.h"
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

using NoticeStep = NoticeQueue::Step;

constexpr int kHeight = 80, kTitleHeight = 46, kMargin = 16;
constexpr int kVisibleY = 20, kSlideSpeed = 20, kDisplayFrames = 110;
constexpr float kSavingSeconds = 1, kImageFadeSeconds = 0.25f;
constexpr int kTitleFontSize = 28, kMessageFontSize = 24, kDrawnFontSize = 18;

// Needs a waiting notice. `update_notice` sets the step `next` only when there is one.
void show_next_notice(GameLib& app) {
    NoticeQueue& queue = app.sys->notices;
    queue.current = std::move(queue.waiting.front());
    queue.waiting.pop_front();
    // The text is measured in larger fonts than the one `draw_notice` uses, so the box is wider
    // than the drawn text and its margins need.
    setFont(app, kTitleFontSize);
    const int title_width = str_getWidth(app, queue.current.title);
    setFont(app, kMessageFontSize);
    queue.width = std::max(title_width, str_getWidth(app, queue.current.message)) + 2 * kMargin;
    // Starts with its lower edge at the top of the canvas, just out of sight.
    queue.y = -kHeight;
    queue.frames_left = kDisplayFrames;
    queue.step = NoticeStep::slide_in;
}

void update_notice(GameLib& app) {
    NoticeQueue& queue = app.sys->notices;
    // Goes on to `slide_in` within the same call, so a notice already moves in its first frame: y
    // runs -60, -40, -20, 0, 20 and arrives in the fifth.
    if (queue.step == NoticeStep::idle && !queue.waiting.empty()) queue.step = NoticeStep::next;
    if (queue.step == NoticeStep::next) show_next_notice(app);
    switch (queue.step) {
        case NoticeStep::slide_in:
            queue.y = std::min(queue.y + kSlideSpeed, kVisibleY);
            if (queue.y == kVisibleY) queue.step = NoticeStep::show;
            break;
        case NoticeStep::show:
            if (queue.frames_left > 0) {
                --queue.frames_left;
            } else if (!queue.current.stays_until_touch) {
                // A waiting notice takes the place of this one without a slide out. The change
                // happens in the next update, so the old notice is still drawn in this frame. One
                // that stays until touched holds up the queue until `dismiss_notice` clears its
                // flag.
                queue.step = queue.waiting.empty() ? NoticeStep::slide_out : NoticeStep::next;
            }
            break;
        case NoticeStep::slide_out:
            queue.y -= kSlideSpeed;
            if (queue.y <= -kHeight) queue.step = NoticeStep::idle;
            break;
        default:
            break;
    }
}

/// Draws a centred line with a black shadow.
void draw_text_line(GameLib& app, const std::string& text, int y, int colour) {
    const int middle = kCanvasWidth / 2;
    setColor(app, 0);
    drawStringCenter(app, text, middle + 1, y + 1);
    setColor(app, colour);
    drawStringCenter(app, text, middle, y);
}

void draw_notice(GameLib& app) {
    const NoticeQueue& queue = app.sys->notices;
    const int x = (kCanvasWidth - queue.width) / 2, y = queue.y, w = queue.width;
    constexpr std::uint32_t kBackground = 0xD20A0A0A;
    constexpr int kInnerFrame = 0x303030, kOuterFrame = 0x000000;
    fillRectRGB(app, x, y, w, kHeight, kBackground);
    const int previous_font = setFont(app, kDrawnFontSize);
    setColor(app, kInnerFrame);
    _drawRect(app, x + 1, y + 1, w - 2, kHeight - 2);
    setColor(app, kOuterFrame);
    _drawRect(app, x, y, w, kHeight);
    constexpr int kTitleY = 11, kMessageY = kTitleHeight + 6, kViolet = 0xC0A0E0, kGrey = 0xE0E0E0;
    draw_text_line(app, queue.current.title, y + kTitleY, kViolet);
    draw_text_line(app, queue.current.message, y + kMessageY, kGrey);
    setFont(app, previous_font);
}

void draw_saving(GameLib& app, int opacity) {
    // This `kHeight` hides the one of the notices.
    constexpr int kX = 8, kY = 582, kWidth = 216, kHeight = 46, kDiskImage = 53, kWheelImage = 80;
    constexpr int kDegreesPerFrame = 10, kFramesPerTurn = 360 / kDegreesPerFrame;
    // The remainder is taken first: at time 40 it is 4, which makes 40 degrees. A turn takes 36
    // frames.
    const int wheel_turn = app.sysTim % kFramesPerTurn * kDegreesPerFrame;
    window_draw(app, kX, kY, kWidth, kHeight, kWindowPanel, {.alpha = opacity});
    draw_ptn_sub2(app, kWheelImage, kX + 8, kY + 7,
                  {.zoom = Vec2(50), .turn = wheel_turn, .alpha = opacity});
    draw_ptn_sub2(app, kDiskImage, kX + kWidth - 42, kY + 7, {.zoom = Vec2(50), .alpha = opacity});
    setColor(app, 0xffffff, 255 * opacity / 100);
    drawString_sub(app, "セーブ中", kX + 56, kY + 13, kPlain);
}

constexpr std::string_view kSavingImage = "NotifySaveNow", kDarkenImage = "FillRect",
                           kThanksImage = "ThanksDialog";
constexpr Vec2 kThanksStart{568, 700}, kThanksEnd{568, 320};
constexpr float kThanksSlideSeconds = 2;

void fade_image(GameLib& app, std::string_view name, int opacity, float seconds) {
    reqImgCtrl(app, name, {.alp = opacity, .rgb = 0}, seconds);
}

/// Fades an image in. A new image starts invisible.
void show_image(GameLib& app, std::string_view name, int opacity) {
    // A control that still exists isn't set back to 0, so a repeated request doesn't make the
    // image blink.
    const bool is_new = !getClassImgCtrl(app, name);
    if (is_new) fade_image(app, name, 0, 0);
    fade_image(app, name, opacity, kImageFadeSeconds);
}

void draw_thanks(GameLib& app, const ImgCtrl& image) {
    constexpr int kWidth = 420, kThanksHeight = 72, kTextHeight = 18;
    const int opacity = static_cast<int>(100 * image.color.a);
    const int x = static_cast<int>(image.pos.x), y = static_cast<int>(image.pos.y);
    window_draw(app, x - kWidth / 2, y - kThanksHeight / 2, kWidth, kThanksHeight, kWindowPanel,
                {.part = WindowPart::dense, .alpha = opacity});
    setColor(app, 0xffe6a0, 255 * opacity / 100);
    drawStringCenter(app, message::thank_you, x, y - kTextHeight / 2);
}

}  // namespace

// The time left for the "saving" sign is kept in the same object and is reset too.
void notify_ctrl_init(GameLib& app) { app.sys->notices = {}; }

// Updating first means that a notice is drawn in the frame it starts and no longer in the one it
// ends.
void notify_ctrl(GameLib& app) {
    update_notice(app);
    if (app.sys->notices.step != NoticeStep::idle) draw_notice(app);
}

bool can_dismiss_notice(const GameLib& app) {
    const NoticeQueue& queue = app.sys->notices;
    return queue.step == NoticeStep::show && queue.frames_left == 0 &&
           queue.current.stays_until_touch;
}

// Only clears the flag. The next `update_notice` finds no frames left and moves the notice on.
void dismiss_notice(GameLib& app) { app.sys->notices.current.stays_until_touch = false; }

void requestNotifySaveNow(GameLib& app, bool should_darken) {
    show_image(app, kSavingImage, 100);
    if (should_darken) show_image(app, kDarkenImage, 50);
    // Set, not added: another request during the display starts the second afresh.
    app.sys->notices.saving_symbol_seconds = kSavingSeconds;
}

void ctrlNotifySaveNow(GameLib& app, float seconds) {
    float& remaining_seconds = app.sys->notices.saving_symbol_seconds;
    if (remaining_seconds <= 0) return;
    remaining_seconds -= seconds;
    const ImgCtrl *saving_image = getClassImgCtrl(app, kSavingImage),
                  *darken_image = getClassImgCtrl(app, kDarkenImage);
    // Returns right after the controls are switched off, because the pointers above must not be
    // used any more.
    if (remaining_seconds <= 0 || !saving_image) {
        remaining_seconds = 0;
        offImgCtrl(app, kSavingImage);
        return offImgCtrl(app, kDarkenImage);
    }
    // `alpDst` is the target, not the present opacity. `show_image` sets it to 100, so a lower one
    // means that the fade out has been requested. This keeps the request from being repeated in
    // each frame.
    const bool is_fading_out = saving_image->alpDst < 100;
    if (remaining_seconds <= kImageFadeSeconds && !is_fading_out) {
        // Fades over the time that is left, not a fixed one: with 0.24 seconds to go it takes
        // 0.24, and the sign is gone when its time is up.
        fade_image(app, kSavingImage, 0, remaining_seconds);
        if (darken_image) fade_image(app, kDarkenImage, 0, remaining_seconds);
    }
    draw_above_screens(app, [&] {
        // The darkening comes first, so that the sign stays bright on top of it.
        if (darken_image) fill_screen(app, darken_image->GetRGBA());
        draw_saving(app, static_cast<int>(100 * saving_image->color.a));
    });
}

void show_stone_thanks(GameLib& app) {
    // The first request takes no time and puts the message at its start, even if an earlier one is
    // still on its way; the second makes it slide.
    reqImgCtrl(app, kThanksImage, {.pos = kThanksStart}, 0);
    reqImgCtrl(app, kThanksImage, {.pos = kThanksEnd}, kThanksSlideSeconds);
}

void update_stone_thanks(GameLib& app) {
    const ImgCtrl* image = getClassImgCtrl(app, kThanksImage);
    if (!image) return;
    const bool is_fading_out = image->alpDst == 0;
    // Waits for the real opacity. The target is 0 from the start of the fade, when the message is
    // still visible.
    if (is_fading_out && image->color.a <= 0) return offImgCtrl(app, kThanksImage);
    // Fade the thank-you message out as soon as it has arrived. It slows down so much on the way
    // that it seems to stand still before it arrives.
    if (!is_fading_out && image->pos == kThanksEnd)
        reqImgCtrl(app, kThanksImage, {.pos = kThanksEnd, .alp = 0}, kImageFadeSeconds);
    draw_above_screens(app, [&] { draw_thanks(app, *image); });
}

}  // namespace seirinki
