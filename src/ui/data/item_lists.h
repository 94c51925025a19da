#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/inventory_lists.h"
#include "ui/framework/item_phase.h"

/// The items that a list screen shows, and the texts for an empty list. `phaseArray` is the
/// screen's `ScreenRequest::param`; its first element is the tab.
namespace seirinki::XdGUI {

ETabType GetTabType(std::span<const int> phaseArray);

/// Returns the items of a list screen. Items just received from a battle, the thaw room or a
/// mission all come from the same list.
HaveItems GetItemList(const GameLib& app, EItemType type);
/// Returns the items that the pot (`activities/energy_pot.h`) accepts, for one of its four tabs.
/// The price of an entry is the item's value in points.
HaveItems GetEnaziTuboList(const GameLib& app, EItemType type);

/// Returns the name of a kind of items, for the message that is shown when the list is empty.
std::string_view GetEmptyText(EItemType type);
/// Returns the sentence that tells the player where to find items of this kind.
std::string_view HowToGet(EItemType type);

}  // namespace seirinki::XdGUI
