#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/gear.h"

// Names, numbers and descriptions of things, as the engine's own menus draw them.

namespace seirinki {
struct GameLib;

/// The name of the piece at a position with its level, in the current colour; `type` is a TextStyle
/// (render/text.h).
void draw_gear_name(GameLib& app, Gear gear, int position, int x, int y, int type);
/// What a weapon or armour is worth, and its level: "120+3".
std::string gear_value_text(const GameLib& app, Gear gear, int position);

/// Icon, title and explanation above a list.
struct HeaderData {
    int iconID;
    std::string title, str;
};
void draw_header(GameLib& app, const HeaderData& header);

/// Lines one under the other.
void drawStringList(GameLib& app, std::span<const std::string> lines, int x, int y, int margin_y,
                    int type);
/// The same without empty lines. The last `further` ones, which tell numbers, are yellow and end at
/// the right.
void drawStringListFlavor(GameLib& app, std::span<const std::string> lines, int x, int y,
                          int margin_y, int type, int further);

/// The window beside a list that tells what an item does; without one it shows `text`.
void ItemDescriptionDraw(GameLib& app, int item);
void NoneDescriptionDraw(GameLib& app, std::string_view text);

// Windows with numbers.

/// The purse of a shop and what the basket costs. For one frame after `rollMoveFlg` was set, the
/// basket costs nothing.
void shop_gold_draw(GameLib& app, int icon_ptn, int gold, int sum, int x, int y);
/// Experience, and how much the next level needs.
void exp_win_draw(GameLib& app, int now, int next, int x, int y, int now_col, int next_col);
/// How many there are, and how many there may be.
void menu_have_num_draw(GameLib& app, int num, int max, int x, int y);

}  // namespace seirinki
