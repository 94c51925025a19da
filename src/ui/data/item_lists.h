#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/lists.h"
#include "ui/framework/item_phase.h"

/// Which things a list screen shows, and what it says above them. `phaseArray` is that of the
/// screen: it begins with the tab.
namespace seirinki::XdGUI {

ETabType GetTabType(std::span<const int> phaseArray);

/// The rows. What a battle, the thaw room or a mission has just brought comes from the same list.
HaveItems GetItemList(const GameLib& app, EItemType type);
/// What the pot takes, for one of its four tabs. A row's price is its points.
HaveItems GetEnaziTuboList(const GameLib& app, EItemType type);

/// What an empty list is said to lack.
std::string_view GetEmptyText(EItemType type);
/// … and where one finds it.
std::string_view HowToGet(EItemType type);

}  // namespace seirinki::XdGUI
