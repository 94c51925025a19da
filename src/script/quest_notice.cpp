/*
 * Shades the whole scene and draws the current quest's notice on a panel in front of it.
 * `current_notice` supplies the quest and its place among the notices; without one, nothing is
 * drawn. The texts go through one helper that sets size and colour each time, so no text depends
 * on the one before it. Shade and panel have to come first because later drawing covers earlier
 * drawing.
 */
#include "script/quest_notice.h"

#include <string_view>

#include "activities/quest_board.h"
#include "common/text.h"
#include "data/texts/interface.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kTop = 40, kHeight = 400;
constexpr int kWhite = 0xffffff, kGold = 0xffe6a0, kPaleBlue = 0xb8c4dc;

/// Where and how a text is drawn on the notice. The position is relative to the notice's corner.
struct NoticeText {
    int x = 28, y = 0, font_size = 20, colour = kWhite;
};

void draw_notice_text(GameLib& app, std::string_view text, const NoticeText& look) {
    setFont(app, look.font_size);
    setColor(app, look.colour);
    drawString_sub(app, text, static_cast<float>(kNoticeLeft + look.x),
                   static_cast<float>(kTop + look.y), kShadowed);
}

}  // namespace

void draw_quest_notice(GameLib& app) {
    constexpr int kLineHeight = 34, kDescriptionLines = 5;
    // The top byte is the opacity: black at 160 of 255, about 63 %.
    constexpr std::uint32_t kShadeColour = 0xa0000000;
    const std::optional<BoardNotice> notice = current_notice(app);
    if (!notice) return;
    const Quest::QuestDat& quest = notice->quest;
    // The helper changes the font size for each text, so the caller's size is kept here and
    // restored at the end.
    const int previous_font = app.sys->font_size;
    const int margin_y = app.sys->screen_ofy, margin_x = app.sys->screen_ofx;
    // Starts at minus the margins and is two margins larger than the canvas, so the borders around
    // it are shaded too.
    fillRectRGB(app, -margin_x, -margin_y, kCanvasWidth + 2 * margin_x,
                kCanvasHeight + 2 * margin_y, kShadeColour);
    window_draw(app, kNoticeLeft, kTop, kNoticeWidth, kHeight, kWindowPanel);
    draw_notice_text(app, quest.quest_no_text, {.y = 20, .font_size = 18, .colour = kPaleBlue});
    draw_notice_text(
        app, GDAT::quest_state_str[quest.quest_status],
        {.x = 560, .y = 20, .colour = quest.quest_status == Quest::cleared ? kGold : kPaleBlue});
    draw_notice_text(app, quest.quest_name, {.y = 48, .font_size = 26, .colour = kGold});
    // The lines lie at y = 100, 134, 168, 202 and 236, which leaves room before the reward at 290.
    // More lines or a larger line height would run into it.
    for (int i = 0; i < kDescriptionLines; ++i)
        draw_notice_text(app, quest.quest_setumei[i], {.y = 100 + kLineHeight * i});
    draw_notice_text(app, "報　酬" + quest.quest_other_text, {.y = 290, .colour = kGold});
    draw_notice_text(app, quest.quest_cnt_text, {.y = 326});
    draw_notice_text(app, full_width(notice->position) + "／" + full_width(notice->count),
                     {.x = 580, .y = 350, .font_size = 18, .colour = kPaleBlue});
    setFont(app, previous_font);
}

}  // namespace seirinki
