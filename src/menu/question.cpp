/*
 * Draws a question with its answer buttons and turns taps and confirmations into the number of the
 * chosen button. Drawing and choosing share one numbering: answer `i` is drawn with key `KEY_DIR_0
 * + i` and cursor index `i`, and `chosen_answer` tests the same key and returns the same `i`. The
 * short overload works on the cursor in the shared system data, the long one on a cursor that the
 * caller owns and that it may move.
 */
#include "menu/question.h"

#include "input/keys.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {

void Question::draw(GameLib& app, int cursor) const {
    constexpr int kWindowY = 220, kWindowHeight = 216;
    constexpr int kSingleLineY = 256, kFirstLineY = 242, kSecondLineY = 274;
    constexpr int kLeftButtonX = 358, kButtonSpacing = 220;
    const int margin = app.sys->screen_ofx;
    // Starting at `-margin` and adding the margin twice covers the strips on both sides of the
    // canvas too.
    window_draw(app, -margin, kWindowY, 2 * margin + kCanvasWidth, kWindowHeight, kWindowWide);
    setColor(app, 0xffffff);
    const std::size_t line_break = text.find('\n');
    if (line_break == text.npos) {
        drawStringCenter(app, text, kCentreX, kSingleLineY);
    } else {
        drawStringCenter(app, text.substr(0, line_break), kCentreX, kFirstLineY);
        drawStringCenter(app, text.substr(line_break + 1), kCentreX, kSecondLineY);
    }
    const int count = static_cast<int>(answers.size());
    for (int i = 0; i < count; ++i) {
        // With two answers, answer 0 gets column 1 and x = 358 + 220 = 578, while answer 1 gets
        // column 0 and x = 358.
        const int column = count - 1 - i;  // the first answer is on the right
        draw_ptn_key_sub(app, answers[i],
                         {.x = kLeftButtonX + kButtonSpacing * column,
                          .y = 328,
                          .w = 200,
                          .h = 34,
                          .key = KEY_DIR_0 + i,
                          .idx = i,
                          .csr = cursor});
    }
}

int chosen_answer(GameLib& app, int count) {
    return chosen_answer(app, count, app.sys->shared_data._selNum, KEY_DIR_0);
}

int chosen_answer(GameLib& app, int count, int& cursor, int first_key) {
    constexpr int kNone = -1;
    for (int i = 0; i < count; ++i) {
        // If several buttons are triggered in one frame, the lowest number wins, because the loop
        // returns at the first hit.
        if (!(app.joyOldOffTrg & key_bits(first_key + i))) continue;
        // Has to be worked out before `cursor` changes, or the two would always be equal and the
        // first press would already confirm.
        const bool only_moves_cursor = i != cursor && !app.sys->touch_mode;
        cursor = i;
        snd_req_sub(app, only_moves_cursor ? sound::cursor : sound::confirm, kChannelEffect);
        return only_moves_cursor ? kNone : i;
    }
    return kNone;
}

}  // namespace seirinki
