#include "menu/engine/panels.h"

#include <algorithm>

#include "input/buttons.h"
#include "input/keys.h"
#include "party/gear_names.h"
#include "party/texts.h"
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

constexpr int kFirstTab = KEY_DIR_0 + 10;
constexpr int kPale = 0x8088a8, kSoft = 0xb8c4f0;
constexpr int kOrange = 0xc8762a;

/// Draws a frame around an area: gold and pulsing if it has the cursor (`lit`), otherwise blue.
void frame(GameLib& app, const Box& place, bool lit) {
    constexpr int kBlue = 0x4a5698;
    const float light = static_cast<float>(gpad_col_par_get(app)) / 100;
    const Colour colour =
        lit ? colour_of(menu_colour::gold, std::min(1.0F, light)) : colour_of(kBlue);
    for (int i = 0; i < (lit ? 3 : 1); ++i)
        drawRect(app, static_cast<float>(place.x + i), static_cast<float>(place.y + i),
                 static_cast<float>(place.width - 2 * i), static_cast<float>(place.height - 2 * i),
                 colour);
}

/// Returns how many bytes of a text fit into a line. Punctuation stays at the end of the line even
/// if it doesn't fit.
std::size_t line_end(const GameLib& app, std::string_view text, int width) {
    constexpr std::string_view kStaysBehind = "。、」！？";
    if (str_getWidth(app, text) <= width) return text.size();
    std::size_t end = 0;
    while (end < text.size()) {
        std::size_t next = end + 1;
        while (next < text.size() && (text[next] & 0xc0) == 0x80) ++next;
        const bool fits = str_getWidth(app, text.substr(0, next)) <= width;
        if (end > 0 && !fits &&
            kStaysBehind.find(text.substr(end, next - end)) == kStaysBehind.npos)
            break;
        end = next;
    }
    return end;
}

/// Draws lines of text below each other in font size 18, and wraps lines that are too long.
void write_lines(GameLib& app, std::span<const std::string> lines, int x, int y, int width,
                 int colour) {
    constexpr int kSize = 18, kStep = 26;
    const int font = setFont(app, kSize);
    for (std::string_view rest : lines) {
        while (!rest.empty()) {
            const std::size_t end = line_end(app, rest, width);
            write_text(app, rest.substr(0, end), x, y, kSize, colour);
            rest.remove_prefix(end);
            y += kStep;
        }
    }
    setFont(app, font);
}

}  // namespace

void write_text(GameLib& app, std::string_view text, int x, int y, int size, int colour,
                int style) {
    const int font = setFont(app, size);
    setColor(app, colour);
    drawString_sub(app, text, static_cast<float>(x), static_cast<float>(y), style);
    setFont(app, font);
}

void write_right(GameLib& app, std::string_view text, int x, int y, int size, int colour) {
    const int font = setFont(app, size);
    setColor(app, colour);
    drawStringRight_sub(app, text, static_cast<float>(x), static_cast<float>(y), kPlain);
    setFont(app, font);
}

void draw_menu_head(GameLib& app, std::string_view title, std::string_view purpose) {
    constexpr int kWidth = 300;
    window_draw(app, 24, 12, kWidth, 44, kWindowBar);
    write_text(app, title, 24 + kWidth / 2, 22, 24, menu_colour::gold, kCentred);
    write_text(app, purpose, 344, 26, 17, menu_colour::white);
}

void draw_menu_tabs(GameLib& app, std::span<const std::string> names, int open, bool has_cursor) {
    for (int i = 0; i < static_cast<int>(names.size()); ++i) {
        const int y = 88 + 58 * i;
        draw_ptn_key_sub(app, names[static_cast<std::size_t>(i)],
                         {.x = 28,
                          .y = y,
                          .w = 158,
                          .h = 36,
                          .key = kFirstTab + i,
                          .idx = i,
                          .csr = open,
                          .always_lit = true,
                          .in_menu = false});
        if (has_cursor && i == open) frame(app, {22, y - 6, 170, 48}, true);
    }
}

int tapped_tab(const GameLib& app, int count) {
    for (int i = 0; i < count; ++i)
        if (app.joyTrg & key_bits(kFirstTab + i)) return i;
    return -1;
}

ThingRow row_of(const GameLib& app, const HaveItem& thing) {
    ThingRow row{.icon = get_item_icon(thing.ItemId),
                 .name = std::string(GetItemName(thing.ItemId))};
    const bool gear = IsWeapon(thing.ItemId) || IsArmor(thing.ItemId);
    if (!gear) {
        row.caption = "x";
        row.value = thing.Amount;
        return row;
    }
    const Gear kind = gear_of(thing.ItemId);
    const Piece piece = piece_at(app, kind, thing.SoubiIndex);
    row.name = gear_name(app, kind, thing.SoubiIndex, NameForm::plain);
    row.caption = kind == Gear::weapon ? "ATK" : "DEF";
    row.value = gear_value_at(app, kind, thing.SoubiIndex);
    row.locked = get_gear_param(app, kind, piece.record, gear_part::lock) > 0;
    if (piece.character >= 0) row.mark = "装備", row.mark_colour = kOrange;
    return row;
}

void draw_thing(GameLib& app, const Box& place, const ThingRow& row, bool lit) {
    constexpr int kLock = 74, kMarkWidth = 50, kCaption = 78, kUsual = 19, kSmall = 16;
    const int middle = place.y + place.height / 2, right = place.x + place.width - 16;
    const int left = place.x + 54;
    draw_menu_window(app, place, lit);
    if (row.icon >= 0)
        draw_ptn_sub2(app, row.icon, static_cast<float>(place.x + 10),
                      static_cast<float>(middle - 17),
                      {.zoom = Vec2(48), .light = row.pale ? 50 : 100});
    const int font = setFont(app, kUsual);
    const bool fits = str_getWidth(app, row.name) <= right - kCaption - left;
    setFont(app, font);
    write_text(app, row.name, left, middle - 10, fits ? kUsual : kSmall,
               row.pale ? kPale
               : lit    ? menu_colour::gold
                        : menu_colour::white);
    int x = right;
    if (row.value >= 0) {
        write_right(app, std::to_string(row.value), x, middle - 10, 20, menu_colour::white);
        write_text(app, row.caption, x - kCaption, middle - 8, 16, menu_colour::gold);
    }
    x -= 94 + kMarkWidth;
    if (!row.mark.empty()) {
        fillRect_halfRGB(app, x, middle - 12, kMarkWidth, 24, row.mark_colour, 255, 0);
        write_text(app, row.mark, x + kMarkWidth / 2, middle - 8, 16, menu_colour::white, kCentred);
    }
    if (row.locked)
        draw_ptn_sub2(app, kLock, static_cast<float>(x - 34), static_cast<float>(middle - 14),
                      {.zoom = Vec2(40)});
}

void draw_menu_window(GameLib& app, const Box& place, bool lit) {
    constexpr int kNight = 0x161c4c;
    fillRect_halfRGB(app, place.x, place.y, place.width, place.height, kNight, 215, 0);
    frame(app, place, lit);
}

void draw_explanation(GameLib& app, const Box& place, int item, std::string_view remark) {
    const int left = place.x + 18, width = place.width - 36;
    const int right = left + width, low = place.y + place.height;
    draw_menu_window(app, place);
    write_text(app, "説　明", left + width / 2, place.y + 14, 20, menu_colour::gold, kCentred);
    write_lines(app, GetItemDescription(app, item), left, place.y + 52, width, menu_colour::white);
    write_lines(app, GetItemFlavorText(app, item), left, place.y + place.height / 2, width, kSoft);
    write_right(app, remark, right, low - 62, 18, menu_colour::white);
    write_right(app, GetItemPriceText(item), right, low - 34, 18, menu_colour::white);
}

int key_of_button(KeyedButton button) { return KEY_DIR_0 + 20 + static_cast<int>(button); }

void draw_menu_button(GameLib& app, KeyedButton button, int x, std::string_view text, bool usable) {
    constexpr int kTop = 500, kWidth = 250;
    draw_ptn_key_sub(app, text,
                     {.x = x,
                      .y = kTop,
                      .w = kWidth,
                      .h = 40,
                      .key = usable ? key_of_button(button) : 0,
                      .unavailable = !usable,
                      .in_menu = false});
    const bool west = button == KeyedButton::west;
    draw_key_letter(app, west ? "Ｘ" : "Ｃ", west ? "Ｘ" : "Ｙ", x + kWidth - 20, kTop - 10);
}

bool chose(const GameLib& app, KeyedButton button) {
    const Button key = button == KeyedButton::west ? Button::west : Button::north;
    return app.joyTrg & key_bits(key_of_button(button)) || Input_GetButtonDown(app, key);
}

}  // namespace seirinki
