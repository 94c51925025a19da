#pragma once

#include <span>
#include <string>
#include <string_view>

#include "party/lists.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/sprite_state.h"

/// Which things a list screen shows, and what it says above them. `phaseArray` is that of the
/// screen: it begins with the tab.
namespace seirinki::XdGUI {

ETabType GetTabType(std::span<const int> phaseArray);
EItemType GetItemType(GameLib& app, EItemView view, std::span<const int> phaseArray,
                      int itemUseType, int callMode);
/// 1 for a list of accessories that go into the second place.
int GetItemListBridgeIdx(EItemView view, std::span<const int> phaseArray);

/// The rows. `listMode` tells which shop asks, without one `callmode` does; lists of what somebody
/// can wear are those of the character shown. What a battle, the thaw room or a mission has just
/// brought comes from the same list, and the pot's from the work area (work_goods.h).
HaveItems GetItemList(const GameLib& app, EItemType type, ECall listMode, int callmode = 0,
                      int itemListBridgeIdx = 0);

/// Whether a list holds weapons.
bool IsBukiMode(EItemType type);
/// What an empty list is said to lack.
std::string_view GetEmptyText(EItemType type);
/// … and where one finds it.
std::string_view HowToGet(EItemType type);
std::string_view GetTitleText(EItemView view);
SpritePtr GetTitleSprite(GameLib& app, bool isEquip, bool isGatya, bool isShop);
/// The same of a skill tab.
SpritePtr GetTitleSprite(GameLib& app, int skillTab);

}  // namespace seirinki::XdGUI
