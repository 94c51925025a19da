/*
 * Draws the windows, rows, tabs, buttons and texts that the engine's menus are built from, and
 * tells a menu which tab or button was pressed. It keeps no state of its own: the menu passes in
 * what to show on each call, and the font, the colour and the pressed keys sit in `GameLib`.
 * Drawing and input meet in the key numbers: a tab or button is drawn with a key counted from
 * `KEY_DIR_0`, and `tapped_tab` and `is_button_pressed` look for the same key in `joyTrg`.
 * `item_menu_row` turns an item into a `MenuRow`, which `draw_menu_row` lays out in columns.
 */
#include "menu/engine/panels.h"

#include <algorithm>

#include "input/buttons.h"
#include "input/keys.h"
#include "party/descriptions.h"
#include "party/gear_names.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/pulses.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Tab `i` has the key `KEY_DIR_0 + 10 + i`. The keyed buttons start at `KEY_DIR_0 + 20`, so there
// is room for ten tabs; an eleventh would share its key with `KeyedButton::west`.
constexpr int kFirstTabKey = KEY_DIR_0 + 10;
constexpr int kDimmedColour = 0x8088a8, kFlavourColour = 0xb8c4f0;
constexpr int kOrange = 0xc8762a;

/// Draws a frame around an area: gold and pulsing if it has the cursor (`is_highlighted`),
/// otherwise blue.
void draw_frame(GameLib& app, const Box& area, bool is_highlighted) {
    constexpr int kBlue = 0x4a5698;
    // The pulse is read as a percentage. It is capped at 1 below, so a pulse of 130 gives the
    // plain gold and not a factor of 1.3.
    const float brightness = static_cast<float>(gpad_col_par_get(app)) / 100;
    const Colour colour = is_highlighted ? colour_of(menu_colour::gold, std::min(1.0F, brightness))
                                         : colour_of(kBlue);
    const int thickness = is_highlighted ? 3 : 1;
    // Each further rectangle lies one pixel inside the previous one, so a thick frame grows
    // inwards and never leaves the area. An area 100 wide gets rectangles of 100, 98 and 96.
    for (int i = 0; i < thickness; ++i)
        drawRect(app, static_cast<float>(area.x + i), static_cast<float>(area.y + i),
                 static_cast<float>(area.width - 2 * i), static_cast<float>(area.height - 2 * i),
                 colour);
}

/// Returns the index after the character that starts at `start`.
std::size_t end_of_character(std::string_view text, std::size_t start) {
    // Bytes of the form 10xxxxxx continue a character. "。" has three bytes, the last two of this
    // form, so a start of 0 gives an end of 3. The check of the size stops the loop at the end of
    // the text.
    const auto continues_character = [&](std::size_t i) {  // as in UTF-8
        return i < text.size() && (text[i] & 0xc0) == 0x80;
    };
    std::size_t end = start + 1;
    while (continues_character(end)) ++end;
    return end;
}

/// Returns how many bytes of a text fit into a line. Punctuation stays at the end of the line even
/// if it doesn't fit.
std::size_t fitting_length(const GameLib& app, std::string_view text, int width) {
    constexpr std::string_view kHangingPunctuation = "。、」！？";
    // Widths are measured in the font that is set at the moment, so the caller has to set the font
    // in which it will draw.
    if (str_getWidth(app, text) <= width) return text.size();
    std::size_t end = 0;
    while (end < text.size()) {
        const std::size_t next = end_of_character(text, end);
        // The whole line up to and including the next character is measured, not the character
        // alone.
        const bool fits = str_getWidth(app, text.substr(0, next)) <= width;
        const std::string_view character = text.substr(end, next - end);
        const bool is_hanging = kHangingPunctuation.find(character) != kHangingPunctuation.npos;
        const bool is_first_character = end == 0;  // each line has at least one
        // Accepting the first character regardless of its width makes the result at least 1 for a
        // text that isn't empty. `draw_wrapped_lines` relies on this: with a result of 0 it would
        // never get to the end of its text.
        if (!is_first_character && !fits && !is_hanging) break;
        end = next;
    }
    return end;
}

/// Draws lines of text below each other in font size 18, and wraps lines that are too long.
void draw_wrapped_lines(GameLib& app, std::span<const std::string> lines, int x, int y, int width,
                        int colour) {
    constexpr int kSize = 18, kLineHeight = 26;
    // Set before the loop because `fitting_length` measures with it. `draw_text` sets the same
    // size and then restores it, so it still holds for the next line.
    const int previous_font = setFont(app, kSize);
    for (std::string_view remaining : lines) {
        // An empty string in `lines` is skipped and takes up no height. Each string that isn't
        // empty starts on a line of its own.
        while (!remaining.empty()) {
            const std::size_t end = fitting_length(app, remaining, width);
            draw_text(app, remaining.substr(0, end), x, y, kSize, colour);
            remaining.remove_prefix(end);
            y += kLineHeight;
        }
    }
    setFont(app, previous_font);
}

}  // namespace

void draw_text(GameLib& app, std::string_view text, int x, int y, int size, int colour, int style) {
    const int previous_font = setFont(app, size);
    setColor(app, colour);
    drawString_sub(app, text, static_cast<float>(x), static_cast<float>(y), style);
    // The font is put back because callers may be measuring text with theirs. The colour isn't put
    // back, so each text has to set its own.
    setFont(app, previous_font);
}

void draw_text_right(GameLib& app, std::string_view text, int x, int y, int size, int colour) {
    const int previous_font = setFont(app, size);
    setColor(app, colour);
    drawStringRight_sub(app, text, static_cast<float>(x), static_cast<float>(y), kPlain);
    setFont(app, previous_font);
}

void draw_menu_head(GameLib& app, std::string_view title, std::string_view purpose) {
    constexpr int kX = 24, kWidth = 300;
    window_draw(app, kX, 12, kWidth, 44, kWindowBar);
    draw_text(app, title, kX + kWidth / 2, 22, 24, menu_colour::gold, kCentred);
    draw_text(app, purpose, 344, 26, 17, menu_colour::white);
}

void draw_menu_tabs(GameLib& app, std::span<const std::string> names, int open_tab,
                    bool has_cursor) {
    constexpr int kX = 28, kFirstY = 88, kSpacing = 58, kTabWidth = 158, kTabHeight = 36;
    constexpr int kFrameMargin = 6;
    for (int i = 0; i < static_cast<int>(names.size()); ++i) {
        const int y = kFirstY + kSpacing * i;
        // `idx` is the tab's own number and `csr` the number of the open tab. The two are equal
        // for just one tab.
        draw_ptn_key_sub(app, names[static_cast<std::size_t>(i)],
                         {.x = kX,
                          .y = y,
                          .w = kTabWidth,
                          .h = kTabHeight,
                          .key = kFirstTabKey + i,
                          .idx = i,
                          .csr = open_tab,
                          .always_highlighted = true,
                          .is_selectable = false});
        if (!has_cursor || i != open_tab) continue;
        // The frame leaves a margin of 6 on each side of the tab: a tab of 158 by 36 gets a frame
        // of 170 by 48.
        const Box frame{kX - kFrameMargin, y - kFrameMargin, kTabWidth + 2 * kFrameMargin,
                        kTabHeight + 2 * kFrameMargin};
        constexpr bool kIsHighlighted = true;
        draw_frame(app, frame, kIsHighlighted);
    }
}

int tapped_tab(const GameLib& app, int count) {
    // `count` should be the number of tabs that were drawn, as the keys after them may belong to
    // something else. If several tabs are tapped in one frame, the first one counts.
    for (int i = 0; i < count; ++i)
        if (app.joyTrg & key_bits(kFirstTabKey + i)) return i;
    return -1;
}

MenuRow item_menu_row(const GameLib& app, const HaveItem& item) {
    MenuRow row{.icon = get_item_icon(item.ItemId), .name = std::string(GetItemName(item.ItemId))};
    const bool is_gear = IsWeapon(item.ItemId) || IsArmor(item.ItemId);
    // Items that aren't gear are shown with their amount. `SoubiIndex` is used only for gear below
    // this point.
    if (!is_gear) {
        row.caption = "x";
        row.value = item.Amount;
        return row;
    }
    const GearKind kind = gear_kind(item.ItemId);
    const GearPiece piece = gear_piece_at(app, kind, item.SoubiIndex);
    // Replaces the general item name set above with the name of this particular piece.
    row.name = gear_name(app, kind, item.SoubiIndex, NameMarkup::plain);
    row.caption = kind == GearKind::weapon ? "ATK" : "DEF";
    row.value = gear_value_at(app, kind, item.SoubiIndex);
    row.is_locked = get_gear_param(app, kind, piece.data_id, gear_field::favourite_mark) > 0;
    // A negative `character` means that nobody wears the piece.
    const bool is_worn = piece.character >= 0;
    if (is_worn) {
        row.label = "装備";
        row.label_colour = kOrange;
    }
    return row;
}

namespace {

constexpr int kLabelWidth = 50;
/// Draws the label of a row. `middle` is the vertical centre of the row.
void draw_row_label(GameLib& app, const MenuRow& row, int x, int middle) {
    constexpr int kOpaque = 255;
    fillRect_halfRGB(app, x, middle - 12, kLabelWidth, 24, row.label_colour, kOpaque);
    draw_text(app, row.label, x + kLabelWidth / 2, middle - 8, 16, menu_colour::white, kCentred);
}

/// Draws the name of a row, in a smaller font if it is wider than `width`.
void draw_row_name(GameLib& app, const MenuRow& row, int x, int y, int width, bool is_highlighted) {
    constexpr int kNormalFontSize = 19, kSmallFontSize = 16;
    const int previous_font = setFont(app, kNormalFontSize);
    // Measured in the normal size, which therefore has to be set first. The previous font is
    // restored before drawing, because `draw_text` chooses its own.
    const bool fits = str_getWidth(app, row.name) <= width;
    setFont(app, previous_font);
    int colour = is_highlighted ? menu_colour::gold : menu_colour::white;
    // Comes after the choice by highlight, so a dimmed row stays dim even under the cursor.
    if (row.is_dimmed) colour = kDimmedColour;
    draw_text(app, row.name, x, y, fits ? kNormalFontSize : kSmallFontSize, colour);
}

}  // namespace

void draw_menu_row(GameLib& app, const Box& area, const MenuRow& row, bool is_highlighted) {
    constexpr int kLockIcon = 74;
    // The columns from left to right.
    const int icon_x = area.x + 10, name_x = area.x + 54, value_right = area.x + area.width - 16,
              caption_x = value_right - 78, label_x = caption_x - 16 - kLabelWidth,
              lock_x = label_x - 34;
    const int middle = area.y + area.height / 2;
    draw_menu_window(app, area, is_highlighted);
    if (row.icon != MenuRow::kNoIcon)
        draw_ptn_sub2(app, row.icon, static_cast<float>(icon_x), static_cast<float>(middle - 17),
                      {.zoom = Vec2(48), .brightness = row.is_dimmed ? 50 : 100});
    draw_row_name(app, row, name_x, middle - 10, caption_x - name_x, is_highlighted);
    // The caption belongs to the value and is left out with it. A value of 0 is shown, since only
    // -1 stands for no value.
    if (row.value != MenuRow::kNoValue) {
        draw_text_right(app, std::to_string(row.value), value_right, middle - 10, 20,
                        menu_colour::white);
        draw_text(app, row.caption, caption_x, middle - 8, 16, menu_colour::gold);
    }
    if (!row.label.empty()) draw_row_label(app, row, label_x, middle);
    if (row.is_locked)
        draw_ptn_sub2(app, kLockIcon, static_cast<float>(lock_x), static_cast<float>(middle - 14),
                      {.zoom = Vec2(40)});
}

void draw_menu_window(GameLib& app, const Box& area, bool is_highlighted) {
    constexpr int kNight = 0x161c4c, kOpacity = 215;
    // The background is filled first; otherwise it would cover the frame.
    fillRect_halfRGB(app, area.x, area.y, area.width, area.height, kNight, kOpacity);
    draw_frame(app, area, is_highlighted);
}

void draw_item_description(GameLib& app, const Box& area, int item, std::string_view remark) {
    // The margin of 18 on both sides is also taken off the width at which the texts wrap.
    const int left = area.x + 18, width = area.width - 36;
    const int right = left + width, bottom = area.y + area.height;
    draw_menu_window(app, area);
    draw_text(app, "説　明", left + width / 2, area.y + 14, 20, menu_colour::gold, kCentred);
    // The texts have fixed places and don't push each other down. In a window 392 high, the
    // description starts at 52, the flavour text at 196 and the remark at 330, which leaves room
    // for five lines of 26 in each text.
    draw_wrapped_lines(app, GetItemDescription(app, item), left, area.y + 52, width,
                       menu_colour::white);
    draw_wrapped_lines(app, GetItemFlavorText(app, item), left, area.y + area.height / 2, width,
                       kFlavourColour);
    draw_text_right(app, remark, right, bottom - 62, 18, menu_colour::white);
    draw_text_right(app, GetItemPriceText(item), right, bottom - 34, 18, menu_colour::white);
}

int key_of_button(KeyedButton button) {
    constexpr int kFirstButtonKey = KEY_DIR_0 + 20;
    // Depends on the order of the enum: `west` has the key `KEY_DIR_0 + 20` and `north` the next
    // one.
    return kFirstButtonKey + static_cast<int>(button);
}

void draw_menu_button(GameLib& app, KeyedButton button, int x, std::string_view text,
                      bool is_usable) {
    constexpr int kTop = 500, kWidth = 250, kNoKey = 0;
    draw_ptn_key_sub(app, text,
                     {.x = x,
                      .y = kTop,
                      .w = kWidth,
                      .h = 40,
                      .key = is_usable ? key_of_button(button) : kNoKey,
                      .unavailable = !is_usable,
                      .is_selectable = false});
    const bool is_west = button == KeyedButton::west;
    const std::string_view keyboard_key = is_west ? "Ｘ" : "Ｃ", pad_button = is_west ? "Ｘ" : "Ｙ";
    draw_key_hint(app, keyboard_key, pad_button, x + kWidth - 20, kTop - 10);
}

bool is_button_pressed(const GameLib& app, KeyedButton button) {
    const Button key = button == KeyedButton::west ? Button::west : Button::north;
    // The second condition doesn't depend on how the button was drawn, so a menu has to check for
    // itself that the button is usable before it acts on the press.
    return app.joyTrg & key_bits(key_of_button(button)) || Input_GetButtonDown(app, key);
}

}  // namespace seirinki
