/*
 * Draws the parts that several menus share: headers, item descriptions, gear names and small
 * windows with numbers. The functions keep nothing between calls, but font and colour are settings
 * of `app` that stay in force, so the order of setFont, setColor and drawing matters. For a
 * description, ItemDescriptionDraw opens the window, prints the main text, then joins flavour,
 * price and use count into one list whose last lines drawStringListFlavor sets apart.
 * shop_gold_draw also changes state, as it uses up rollMoveFlg.
 */
#include "menu/item_drawing.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "menu/menu_list.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "party/texts.h"
#include "render/colours.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kText = 18, kWhite = 0xffffff, kYellow = 0xffff00;

// The description window and its lines.
constexpr int kX = 600, kY = kPanelY, kWidth = 512;
// The text column is 24 * 18 = 432 wide and runs from x 636 to 1068, inside a window that ends at
// 1112. Lines with numbers end at that right edge.
constexpr int kTextX = kX + 36, kTextWidth = 24 * kText, kPitch = 28;
constexpr int kHeadingY = kY + 20, kDescriptionY = kY + 68, kFlavourY = kY + 220;

// Leaves the font at kText and the colour white; both description functions rely on this and set
// neither themselves.
void draw_description_window(GameLib& app) {
    window_draw(app, kX, kY, kWidth, kPanelHeight, kWindowPanel);
    setFont(app, kText);
    setColor(app, kWhite);
    drawString_sub(app, "説　明", kX + kWidth / 2, kHeadingY, kCentred);
}

void draw_number(GameLib& app, int number, int x, int y, int colour = 0) {
    draw_kazu_img(app, number, 1, x, y, colour, kLarge, false, 100);
}

}  // namespace

void draw_gear_name(GameLib& app, Gear gear, int position, int x, int y, int type) {
    drawString_sub(app, gear_name(app, gear, position, NameForm::plain), x, y, type);
}

// The level is added only from 1 up: a value of 120 at level 0 gives "120", not "120+0".
std::string gear_value_text(const GameLib& app, Gear gear, int position) {
    const Piece piece = piece_at(app, gear, position);
    const int level = gear_level(app, gear, position);
    const std::string value = std::to_string(base_value(gear, piece.item));
    return level < 1 ? value : value + "+" + std::to_string(level);
}

void draw_header(GameLib& app, const HeaderData& header) {
    // These positions hide the kX and kY of the description window within this function.
    constexpr int kX = 24, kY = 12, kIcon = 44, kGold = 0xf3d98a;
    // Scales the icon to a width of 44 whatever its pattern measures: one 88 wide gets 44 * 100 /
    // 88 = 50 percent. The lower limit of 1 prevents a division by zero for a pattern without
    // width.
    const int zoom = kIcon * 100 / std::max(1, get_ptn_width(app, header.iconID));
    draw_ptn_sub2(app, header.iconID, kX, kY, zoom, zoom, 0, 100, 100);
    setFont(app, 22);
    setColor(app, kGold);
    drawString_sub(app, header.title, kX + 54, kY + 8, kOutlined);
    setFont(app, 16);
    setColor(app, kWhite);
    drawString_sub(app, header.str, kX + 154, kY + 13, kOutlined);
}

// margin_y is the distance from one line to the next, not the gap between them. An empty line
// still takes up its place here, unlike in drawStringListFlavor.
void drawStringList(GameLib& app, std::span<const std::string> lines, int x, int y, int margin_y,
                    int type) {
    for (const std::string& line : lines) {
        drawString_sub(app, line, x, y, type);
        y += margin_y;
    }
}

void drawStringListFlavor(GameLib& app, std::span<const std::string> lines, int x, int y,
                          int margin_y, int type, int further) {
    // Counts only lines that will be drawn, so that empty ones don't shift the point where the
    // yellow lines begin.
    auto left = std::ranges::count_if(lines, [](const auto& line) { return !line.empty(); });
    for (const std::string& line : lines) {
        if (line.empty()) continue;
        // Compares the count before lowering it. With 3 lines and `further` 1, the counts 3 and 2
        // are drawn at the left, and 1 > 1 fails, so the last line goes to the right in yellow.
        if (left-- > further) {
            drawString_sub(app, line, x, y, type);
        } else {
            setColor(app, kYellow);
            drawStringRight_sub(app, line, x + kTextWidth, y, type);
        }
        y += margin_y;
    }
    // Yellow would otherwise stay in force for whatever is drawn next. The colour ends as white
    // even if the caller had set another.
    setColor(app, kWhite);
}

void ItemDescriptionDraw(GameLib& app, int item) {
    draw_description_window(app);
    drawStringList(app, GetItemDescription(app, item), kTextX, kDescriptionY, kPitch, kPlain);

    const Flavour flavour = GetItemFlavorText(app, item);
    std::vector<std::string> lines(flavour.begin(), flavour.end());
    int further = 0;
    for (std::string& text : std::array{GetItemPriceText(item), GetItemUseCountText(app, item)}) {
        // Key items show neither price nor use count. `further` grows only with lines really
        // added, so flavour lines never turn yellow by mistake: two added texts give 2, none gives
        // 0.
        if (text.empty() || is_key_item(item)) continue;
        lines.push_back(std::move(text));
        ++further;
    }
    drawStringListFlavor(app, lines, kTextX, kFlavourY, kPitch, kPlain, further);
}

void NoneDescriptionDraw(GameLib& app, std::string_view text) {
    draw_description_window(app);
    drawString_sub(app, text, kX + kWidth / 2, kDescriptionY, kCentred);
}

void shop_gold_draw(GameLib& app, int icon_ptn, int gold, int sum, int x, int y) {
    constexpr int kIconZoom = 50, kDigit = 9;
    const auto draw_amount = [&](int amount, int right) {
        draw_kazu_str_sub(app, amount, 1, x + right, y + 21, 0, kPlain, kDigit, false);
    };
    setFont(app, kText);
    setColor(app, kWhite);
    draw_ptn_sub(app, icon_ptn, x + 238, y + 18, kIconZoom, kIconZoom, 0);
    draw_amount(gold, 418);
    draw_ptn_sub(app, icon_ptn, x + 534, y + 18, kIconZoom, kIconZoom, 0);
    drawString(app, "合計", x + 570, y + 21);
    // Reads and clears the flag in one step, so drawing has a side effect: a second call in the
    // same frame would already show the real sum.
    draw_amount(std::exchange(app.rollMoveFlg, false) ? 0 : sum, 714);
}

// Paints its own black strip of 118 by 18 first, so the numbers stay readable on any background.
// The current colour is black afterwards; set it again before drawing text.
void exp_win_draw(GameLib& app, int now, int next, int x, int y, int now_col, int next_col) {
    constexpr int kLabel = 933, kSlash = 705, kHalf = 50;
    setColor(app, 0);
    _fillRect(app, x, y, 118, 18);
    draw_ptn_sub(app, kLabel, x + 3, y + 1, kHalf, kHalf, 0);
    draw_number(app, now, x + 65, y + 2, now_col);
    draw_ptn_sub(app, kSlash, x + 75, y + 1, kHalf, kHalf, 0);
    draw_number(app, next, x + 105, y + 2, next_col);
}

// The places of both numbers and the slash are fixed and don't move with the number of digits.
// Unlike exp_win_draw, it paints no background.
void menu_have_num_draw(GameLib& app, int num, int max, int x, int y) {
    constexpr int kSlash = 691, kHalf = 50;
    draw_number(app, num, x + 7, y + 3);
    draw_ptn_sub(app, kSlash, x + 17, y + 2, kHalf, kHalf, 0);
    draw_number(app, max, x + 47, y + 3);
}

}  // namespace seirinki
