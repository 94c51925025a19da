#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/lists.h"
#include "ui/framework/item_phase.h"

/// The items that a list screen shows, and the texts for an empty list. `phaseArray` is the
/// screen's parameter array; its first element is the tab.
namespace seirinki::XdGUI {

ETabType GetTabType(std::span<const int> phaseArray);

/// Returns the items of a list screen. Items just received from a battle, the thaw room or a
/// mission all come from the same list.
HaveItems GetItemList(const GameLib& app, EItemType type);
/// Returns the items that the pot accepts, for one of its four tabs. The price of an entry is the
/// item's value in points.
HaveItems GetEnaziTuboList(const GameLib& app, EItemType type);

/// Returns the kind of item that the message for an empty list names.
std::string_view GetEmptyText(EItemType type);
/// Returns the sentence that tells the player where to find items of this kind.
std::string_view HowToGet(EItemType type);

}  // namespace seirinki::XdGUI
