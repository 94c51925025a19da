#pragma once

#include <vector>

namespace seirinki {
struct GameLib;
struct ScrollLayoutData;

/// A thing in a list of the engine's own menus.
struct ListItemData {
    int itemID = -1;          ///< -1 for an empty place
    int index = -1;           ///< of a weapon or armour: its position (`party/gear.h`)
    int amount = 0;           ///< in the bag, of everything else
    int price = 0;            ///< -1 when it can't be sold
    int charaID = -1;         ///< who wears it
    bool marked = false;      ///< the player wants to throw it away
    bool removeFlag = false;  ///< stands for taking off what is worn
};
using ListData = std::vector<ListItemData>;

/// Height and place of the panels that lists and descriptions stand on, side by side.
inline constexpr int kPanelY = 118, kPanelHeight = 440;

/// A list that fingers drag and keys walk through.
struct MenuList {
    ListData rows;
    int idx = 0;      ///< the row under the cursor
    int first = 0;    ///< the topmost visible row
    int pitch = 1;    ///< from one row to the next
    int visible = 1;  ///< whole rows
};

/// Shows other rows, from the top.
void menu_list_open(GameLib& app, ListData rows, const ScrollLayoutData& layout);

enum class ListAnswer { nothing, moved, chosen };
/// Lets the player move the list and its cursor. The first touch of a row only takes the cursor
/// there.
ListAnswer menu_list_ctrl(GameLib& app);

/// The row under the cursor; none in an empty list.
ListItemData* menu_list_selected(GameLib& app);

void menu_list_draw(GameLib& app);

}  // namespace seirinki
