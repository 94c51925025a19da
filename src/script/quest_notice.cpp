#include "script/quest_notice.h"

#include <string_view>

#include "common/text.h"
#include "data/texts/interface.h"
#include "features/board.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kTop = 40, kHeight = 400;
constexpr int kWhite = 0xffffff, kGold = 0xffe6a0, kDim = 0xb8c4dc;

void write(GameLib& app, std::string_view text, int x, int y, int size, int colour) {
    setFont(app, size);
    setColor(app, colour);
    drawString_sub(app, text, static_cast<float>(kNoticeLeft + x), static_cast<float>(kTop + y),
                   kShadowed);
}

}  // namespace

void draw_quest_notice(GameLib& app) {
    constexpr int kLine = 34;
    constexpr std::uint32_t kVeil = 0xa0000000;
    const std::optional<BoardNotice> notice = notice_shown(app);
    if (!notice) return;
    const Quest::QuestDat& quest = notice->quest;
    const int font = app.sys->font_size;
    const int above = app.sys->screen_ofy, beside = app.sys->screen_ofx;
    fillRectRGB(app, -beside, -above, kPictureWidth + 2 * beside, kPictureHeight + 2 * above,
                kVeil);
    window_draw(app, kNoticeLeft, kTop, kNoticeWidth, kHeight, kWindowPanel);
    write(app, quest.quest_no_text, 28, 20, 18, kDim);
    write(app, GDAT::quest_state_str[quest.quest_status], 560, 20, 20,
          quest.quest_status == Quest::cleared ? kGold : kDim);
    write(app, quest.quest_name, 28, 48, 26, kGold);
    for (int i = 0; i < 5; ++i) write(app, quest.quest_setumei[i], 28, 100 + kLine * i, 20, kWhite);
    write(app, "報　酬" + quest.quest_other_text, 28, 290, 20, kGold);
    write(app, quest.quest_cnt_text, 28, 326, 20, kWhite);
    write(app, full_width(notice->number) + "／" + full_width(notice->count), 580, 350, 18, kDim);
    setFont(app, font);
}

}  // namespace seirinki
