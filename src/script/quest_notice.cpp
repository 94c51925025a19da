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

void draw_notice_text(GameLib& app, std::string_view text, int x, int y, int size, int colour) {
    setFont(app, size);
    setColor(app, colour);
    drawString_sub(app, text, static_cast<float>(kNoticeLeft + x), static_cast<float>(kTop + y),
                   kShadowed);
}

}  // namespace

void draw_quest_notice(GameLib& app) {
    constexpr int kLineHeight = 34;
    constexpr std::uint32_t kShadeColour = 0xa0000000;
    const std::optional<BoardNotice> notice = current_notice(app);
    if (!notice) return;
    const Quest::QuestDat& quest = notice->quest;
    const int previous_font = app.sys->font_size;
    const int margin_y = app.sys->screen_ofy, margin_x = app.sys->screen_ofx;
    fillRectRGB(app, -margin_x, -margin_y, kCanvasWidth + 2 * margin_x,
                kCanvasHeight + 2 * margin_y, kShadeColour);
    window_draw(app, kNoticeLeft, kTop, kNoticeWidth, kHeight, kWindowPanel);
    draw_notice_text(app, quest.quest_no_text, 28, 20, 18, kPaleBlue);
    draw_notice_text(app, GDAT::quest_state_str[quest.quest_status], 560, 20, 20,
                     quest.quest_status == Quest::cleared ? kGold : kPaleBlue);
    draw_notice_text(app, quest.quest_name, 28, 48, 26, kGold);
    for (int i = 0; i < 5; ++i)
        draw_notice_text(app, quest.quest_setumei[i], 28, 100 + kLineHeight * i, 20, kWhite);
    draw_notice_text(app, "報　酬" + quest.quest_other_text, 28, 290, 20, kGold);
    draw_notice_text(app, quest.quest_cnt_text, 28, 326, 20, kWhite);
    draw_notice_text(app, full_width(notice->position) + "／" + full_width(notice->count), 580, 350,
                     18, kPaleBlue);
    setFont(app, previous_font);
}

}  // namespace seirinki
