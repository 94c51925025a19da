#pragma once

#include "menu/menu_list.h"

// The engine's own menu of what a party member wears, and the list from which that is chosen. The
// game shows its screens instead; this one opens with `menu_soubi_init` and lives on the stack of
// menu_stack.h.

namespace seirinki {

/// Opens it for the party slot in `selTab`.
void menu_soubi_init(GameLib& app);

/// What a character can put on in a slot (`party/worn.h`), after taking off what is worn.
ListData soubi_list_set(const GameLib& app, int character, int slot);

/// Puts an entry of that list on; full HP. False when that isn't possible.
bool SetCharaSoubi(GameLib& app, int character, int slot, const ListItemData& item);

/// Loads the party's pictures for menus: pattern 1070 + character.
void menu_stat_img_set(GameLib& app);

}  // namespace seirinki
