#pragma once

#include "menu/item_drawing.h"
#include "menu/menu_list.h"

// The engine's own menu of everything that the party has, in five tabs. The game shows its screens
// instead; this one opens with `menu_item_init` and lives on the stack of menu_stack.h.

namespace seirinki {

enum class ItemTab : int { supplies, weapons, armour, accessories, valuables };
inline constexpr int kItemTabs = 5;

/// In a battle it only makes the list: the battle shows it.
void menu_item_init(GameLib& app);

/// What a tab lists: first what is worn, then what is carried.
ListData GetItemMenuListData(const GameLib& app, ItemTab tab);

HeaderData GetItemMenuHeaderData(const GameLib& app, ItemTab tab);

/// Whether something may be thrown away: it is nobody's gear and somebody would buy it.
bool CanDeleteItem(const ListItemData& item);

/// Asks for a target and a number for an item of the menu, if it is there and can be used.
void menu_use_item(GameLib& app, int item);

}  // namespace seirinki
