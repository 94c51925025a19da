/*
 * Draws buttons, shortcut hints and question windows, and registers the touch areas of the buttons
 * in the same pass. `draw_win_cur_area` is the general form: it draws shadow and window and
 * returns the offset for contents that its caller draws, as the answers of `sel_window_draw_sub`
 * show. `draw_ptn_key_sub` draws a complete button with its label instead. Highlights depend on
 * whether the player uses buttons or touch, and drawing text changes the font and colour settings
 * in `app`.
 */
#include "render/buttons.h"

#include <algorithm>
#include <utility>

#include "data/tables/menus.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/device_services.h"
#include "render/colours.h"
#include "render/text.h"
#include "render/windows.h"
#include "runtime/devices.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kPressOffset = 3;  ///< pixels by which a pressed button moves
constexpr int kOpenSteps = 5;    ///< `dialogAniTime` when a question has completely faded in
constexpr int kWhite = 0xffffff, kYellow = 0xffff00, kGrey = 0x777777;

// Grey wins over yellow: an unavailable entry under the cursor keeps grey text and shows the
// cursor through its window instead.
int label_colour(bool is_unavailable, bool is_highlighted) {
    if (is_unavailable) return kGrey;
    return is_highlighted ? kYellow : kWhite;
}

/// Returns the brightness of a button in percent. An unavailable button is drawn at full brightness
/// under the cursor, so that the cursor is visible.
int button_brightness(const KeyButton& button, bool is_highlighted) {
    if (button.dimmed) return 25;
    return button.unavailable && !is_highlighted ? 50 : 100;
}

// Draws the same shape in black, 2 pixels down and right, at half the opacity. The lit flag is
// removed so that a highlighted window casts the same shadow as a plain one.
void draw_shadow(GameLib& app, int x, int y, int w, int h, int mode, int alpha) {
    window_draw(app, x + 2, y + 2, w, h, mode & ~kWindowLit,
                {.part = WindowPart::shading, .alpha = alpha / 2, .brightness = 0});
}

/// Registers a key with exactly this touch area. By default, `sys_key_req` enlarges small areas.
void register_exact_key(GameLib& app, int key, int x, int y, int w, int h) {
    // Other key requests read this setting too, so it's switched off for this call alone and then
    // put back.
    const auto previous_widening = std::exchange(app.sys_key_req_hosei_flg, std::int8_t{0});
    sys_key_req(app, key, x, y, w, h);
    app.sys_key_req_hosei_flg = previous_widening;
}

void draw_button_label(GameLib& app, std::string_view text, const KeyButton& button, int x, int y,
                       bool is_highlighted) {
    constexpr int kDefaultFontSize = 18;
    setFont(app, button.font_size);
    setColor(app, label_colour(button.unavailable, is_highlighted));
    app.huti_col = app.shadow_col = 0;
    // Grey text has no outline, because it would be hard to read.
    drawString_sub(app, text, x + button.w / 2, y + button.h / 2 - button.font_size / 2,
                   button.unavailable ? kCentred : kCentred | kOutlined);
    // Sets size 18 whatever was set before, so a caller that uses another size must set it again
    // after drawing a button.
    setFont(app, kDefaultFontSize);
}

void register_button_key(GameLib& app, const KeyButton& button) {
    constexpr int kTouchMargin = 8;  // above and below the button
    if (button.is_selectable) sys_key_req_num_tag(app, button.idx, key_tag::menu_item);
    // Uses the resting position, so the area stays put while the button is drawn pressed. A button
    // 34 pixels high gets an area of 50.
    sys_key_req(app, button.key, button.x, button.y - kTouchMargin, button.w,
                button.h + 2 * kTouchMargin);
}

void draw_answer(GameLib& app, const AnswerWindow& question, int i, int x, int y, int width) {
    constexpr int kHeight = 34;
    const bool is_selected = i == question.selected && get(app, saved::is_using_buttons) != 0;
    const bool is_unavailable = i < std::ssize(question.unavailable) && question.unavailable[i];
    const int key = question.descending_keys ? question.first_key - i : question.first_key + i;
    const bool has_key = question.first_key != -1 && !is_unavailable;
    const int mode = is_selected ? kWindowPlate | kWindowLit : kWindowPlate;
    // An unavailable answer passes key 0, so it gets no touch area and can't look pressed. At step
    // 3 of 5, the window's alpha is 60 percent and the text's is 153 of 255.
    const int press_offset = draw_win_cur_area(app, x, y, width, kHeight, mode, has_key ? key : 0,
                                               {.alpha = app.dialogAniTime * 100 / kOpenSteps});
    setColor(app, label_colour(is_unavailable, is_selected), app.dialogAniTime * 255 / kOpenSteps);
    drawString_sub(app, question.answers[i], x + press_offset + width / 2,
                   y + press_offset + (kHeight - app.sys->font_size) / 2,
                   is_selected ? kCentred | kOutlined : int(kCentred));
}

}  // namespace

int draw_win_cur_area(GameLib& app, int x, int y, int wh, int ht, int mode, int key,
                      const WindowStyle& style, const TouchMargin& margin,
                      bool can_press_when_dark) {
    const bool is_pressed = key != 0 && IsKeyOshikomi(app, key);
    const int press_offset =
        is_pressed && (style.brightness == 100 || can_press_when_dark) ? kPressOffset : 0;
    draw_shadow(app, x, y, wh, ht, mode, style.alpha);
    window_draw(app, x + press_offset, y + press_offset, wh, ht, mode, style);
    if (key != 0) {
        // The area ignores the press offset, so it doesn't move under the finger. Dark windows
        // register their key too; darkness only suppresses the movement. A margin of x = -4 and w
        // = 8 adds 4 pixels on both sides.
        register_exact_key(app, key, x + margin.x, y + margin.y, wh + margin.w, ht + margin.h);
    }
    return press_offset;
}

void draw_key_hint(GameLib& app, std::string_view keyboard, std::string_view pad, int x, int y,
                   int alpha) {
    constexpr int kWidth = 26, kHeight = 24, kFontSize = 16;
    const rt::Devices* devices = app.sys->devices;
    // If `devices` is null, the keyboard's letter is used. An empty name from either source means
    // no hint.
    const std::string_view button_name =
        devices && devices->uses_gamepad() ? gamepad_button_label(app, pad) : keyboard;
    if (!get(app, saved::is_using_buttons) || button_name.empty()) return;
    window_draw(app, x, y, kWidth, kHeight, kWindowSmallBar, {.alpha = alpha});
    const int previous_font = setFont(app, kFontSize);
    // Window alpha is in percent, but text alpha goes up to 255: 50 becomes 127.
    setColor(app, kWhite, alpha * 255 / 100);
    drawString_sub(app, button_name, static_cast<float>(x + kWidth / 2), static_cast<float>(y + 4),
                   kCentred);
    setFont(app, previous_font);
}

void draw_ptn_key_sub(GameLib& app, std::string_view str, const KeyButton& button) {
    const bool uses_buttons = get(app, saved::is_using_buttons) != 0;
    const bool is_highlighted =
        button.idx == button.csr && (button.always_highlighted || uses_buttons);
    const bool is_held = button.key != 0 && IsKeyOshikomi(app, button.key);
    // Only touch moves the button; with keys or a gamepad, the highlight shows the selection
    // instead.
    const bool is_pressed = is_held && !button.unavailable && !button.dimmed && !uses_buttons;
    constexpr int kPanelWidth = 180;  // other widths use the plate, which can be stretched
    const int panel_mode = button.w == kPanelWidth ? kWindowButton : kWindowPlate;
    const int mode = is_highlighted ? panel_mode | kWindowLit : panel_mode;
    const int x = button.x + (is_pressed ? kPressOffset : 0),
              y = button.y + (is_pressed ? kPressOffset : 0);
    draw_shadow(app, button.x, button.y, button.w, button.h, mode, 100);
    window_draw(app, x, y, button.w, button.h, mode,
                {.brightness = button_brightness(button, is_highlighted)});

    draw_button_label(app, str, button, x, y, is_highlighted);
    // Unavailable and dimmed buttons register their key as well, unlike unavailable answers in
    // `draw_answer`. Their look alone doesn't block a press.
    if (button.key != 0) register_button_key(app, button);
}

// `x` shifts only the answers; the window and the lines of text ignore it. `dialogAniTime` must be
// from 0 to 5, because the opacities are computed from it without a limit.
void sel_window_draw_sub(GameLib& app, int x, int y, const AnswerWindow& question) {
    constexpr int kHeight = 216, kFirstLineY = 22, kLineHeight = 32, kAnswersY = 115;
    const int lines = static_cast<int>(question.lines.size());
    const int answers = static_cast<int>(question.answers.size());
    const int margin = app.sys->screen_ofx;
    app.huti_col = 0;
    // Extends past the canvas by one margin on each side, so the width grows by two margins.
    window_draw(app, -margin, y, kCanvasWidth + 2 * margin, kHeight, kWindowWide,
                {.part = WindowPart::dense, .alpha = app.dialogAniTime * 100 / kOpenSteps});
    // A single line is centred in the space for two.
    const int text_y = y + kFirstLineY + (lines == 1 ? kLineHeight / 2 : 0);
    for (int i = 0; i < lines; ++i) {
        setColor(app, i == 0 ? kWhite : question.detail_colour,
                 app.dialogAniTime * 255 / kOpenSteps);
        drawString_sub(app, question.lines[i], kCentreX, text_y + kLineHeight * i, kCentred);
    }
    // The rows are ordered by number of answers, starting with 1, so 3 answers use row 2. Without
    // `std::max`, an empty list would read row -1.
    const ChoiceButtons row = GDAT::sel_btn_pos_tbl[std::max(answers - 1, 0)];
    for (int i = 0; i < answers; ++i) {
        draw_answer(app, question, i, x + row.x + row.step * i, y + kAnswersY, row.width);
    }
}

}  // namespace seirinki
