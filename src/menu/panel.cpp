/*
 * Draws a panel of centred lines with a column of buttons below and reports which button was
 * chosen. `run_panel` does both in each frame; `draw_panel_background` fills the whole canvas and
 * so has to come before it. A button's place in `panel.buttons` is at once its key, its cursor
 * position in `_selNum` and the answer returned.
 */
#include "menu/panel.h"

#include <algorithm>
#include <cstdint>

#include "input/cursor.h"
#include "input/keys.h"
#include "menu/question.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kButtonWidth = 180, kNormalFontSize = 18;

void draw_panel(GameLib& app, const Panel& panel) {
    window_draw(app, panel.x, panel.y, panel.w, panel.h, kWindowPanel);
    setColor(app, 0xffffff);
    setFont(app, panel.font_size);
    int y = panel.text_y;
    for (const std::string& line : panel.lines) {
        drawString_sub(app, line, kCentreX, static_cast<float>(y), kCentred);
        y += panel.line_height;
    }
    // The lines may use another size, so the font is set back before the buttons.
    setFont(app, kNormalFontSize);
    const int count = static_cast<int>(panel.buttons.size());
    const bool has_large_text = panel.font_size > kNormalFontSize;
    for (int i = 0; i < count; ++i) {
        draw_ptn_key_sub(app, panel.buttons[i],
                         {.x = kCentreX - kButtonWidth / 2,
                          .y = panel.button_y + panel.button_step * i,
                          .w = kButtonWidth,
                          .key = KEY_DIR_0 + i,
                          .idx = i,
                          .font_size = has_large_text ? 20 : 16,
                          .csr = app.sys->shared_data._selNum});
    }
}

/// Returns the number after `random` in a sequence that is the same on every computer.
std::uint32_t next_random(std::uint32_t random) { return random * 1664525 + 1013904223; }

/// Returns the current opacity of a star, which slowly rises and falls.
int twinkling_alpha(const GameLib& app, int star) {
    constexpr int kPeriod = 120, kMinAlpha = 70;
    constexpr int kDelayPerStar = 37;  // so that neighbouring stars don't twinkle together
    // Halving the time makes a round last 240 frames. The opacity climbs from 70 to 190 and falls
    // again: phase 30 gives 130, and so does phase 90.
    const int phase = (app.sysTim / 2 + star * kDelayPerStar) % kPeriod;
    return kMinAlpha + 2 * std::min(phase, kPeriod - phase);
}

/// Draws stars that twinkle one after the other. Their positions are the same in every frame.
void draw_stars(GameLib& app) {
    constexpr int kStars = 90, kLowestStar = 560, kWhite = 0xdfe6ff, kGold = 0xffe2a0;
    // Starting from the same number in every frame is what keeps the stars in place.
    std::uint32_t random = 7;  // any fixed number
    for (int i = 0; i < kStars; ++i) {
        random = next_random(random);
        // The shifts also clear the top bits, so the numbers stay positive as `int` and the
        // remainders fall inside the sky.
        const int x = static_cast<int>(random >> 16) % kCanvasWidth,
                  y = static_cast<int>(random >> 8) % kLowestStar;
        const bool is_large = i % 2 == 1, is_golden = i % 5 == 0;
        const int size = is_large ? 2 : 1, colour = is_golden ? kGold : kWhite;
        fillRect_halfRGB(app, x, y, size, size, colour, twinkling_alpha(app, i));
    }
}

}  // namespace

void draw_panel_background(GameLib& app) {
    const int margin = app.sys->screen_ofx;
    constexpr int kSkyTop = 0x060a20, kSkyBottom = 0x24346c, kOpaque = 100, kDownwards = 0;
    // Reaches past the canvas by the margin on both sides, to fill wider screens.
    fillRectGradationRGB(app, -margin, 0, kCanvasWidth + 2 * margin, kCanvasHeight, kSkyTop,
                         kSkyBottom, kOpaque, kOpaque, kDownwards);
    draw_stars(app);
}

void set_panel_cursor(GameLib& app, int button) {
    app.sys->shared_data._selNum = button;
    check_dem_key_csr_pos_set(app, button, -1);
}

int run_panel(GameLib& app, const Panel& panel) {
    draw_panel(app, panel);
    const int count = static_cast<int>(panel.buttons.size());
    const bool is_going_back = app.joyTrg & (kSoftKey1 | kCancel);
    // Going back counts as the last button, so a panel must list its way out last. Without buttons
    // the answer would be -1, hence the check of `count`. This key wins over a button chosen in
    // the same frame.
    if (count > 0 && is_going_back) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        const int last_button = count - 1;
        return last_button;
    }
    return chosen_answer(app, count);
}

}  // namespace seirinki
