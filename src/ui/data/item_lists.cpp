/*
 * Picks the rows for an item list screen and the wording for when it has none. The item type alone
 * decides the source: the party's own items by kind, the battle list, the list of received items,
 * or the pot's list cut down to one tab. The choice leans on the numeric order of `EItemType`,
 * since whole ranges of it are compared and turned into category numbers. The game state is only
 * read here.
 */
#include "ui/data/item_lists.h"

#include <algorithm>

#include "messages/party.h"
#include "state/game_lib.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {
namespace {

using enum EItemType;

/// Returns the index of an item kind within the group that starts with `first`.
int index_in_group(EItemType first, EItemType type) {
    // `first` itself gives 0 and the value after it 1, so the enumerators of a group must stay in
    // the order of the category numbers that the list functions take.
    return static_cast<int>(type) - static_cast<int>(first);
}

bool is_between(EItemType first, EItemType type, EItemType last) {
    return first <= type && type <= last;
}

/// Returns the tab of the pot that lists an item.
EItemType pot_tab_of(int item) {
    // Weapons and armour must be ruled out first: the comparison with `kFirstWeapon` only
    // separates supplies, which have lower ids, from everything left over.
    if (IsWeapon(item)) return ComposterWep;
    if (IsArmor(item)) return ComposterArm;
    return item < kFirstWeapon ? ComposterSupplies : ComposterOrnament;
}

/// Returns the party's items of one kind. `type` is a value from `MenuSupplies` to `MenuValuables`.
HaveItems owned_items(const GameLib& app, EItemType type) {
    switch (type) {
        case MenuSupplies:
            return GetItemUseList(app);
        case MenuKyouka:
            return GetItemKyoukaList(app);
        case MenuWeapon:
            return GetItemWepList(app);
        case MenuArmor:
            return GetItemAmrList(app);
        case MenuOrnament:
            return GetItemAceList(app);
        default:
            return GetItemEveList(app);
    }
}

}  // namespace

ETabType GetTabType(std::span<const int> phaseArray) {
    if (phaseArray.empty()) return ETabType::Supplies;
    const auto tab = static_cast<ETabType>(phaseArray[0]);
    // The number is checked after the cast, so one outside this range falls back to the supplies
    // tab.
    const bool is_valid = tab >= ETabType::Kyouka && tab <= ETabType::Valuables;
    return is_valid ? tab : ETabType::Supplies;
}

HaveItems GetItemList(const GameLib& app, EItemType type) {
    constexpr bool kOnlyItemsInBag = true;
    // Every value up to `MenuValuables` ends here, so the group checks below only see later
    // enumerators.
    if (type <= MenuValuables) return owned_items(app, type);
    if (is_between(BattleSupplies, type, BattleSuppliesAttack)) {
        return GetBtlHaveItemList(app, index_in_group(BattleSupplies, type));
    }
    if (is_between(DropDetailSupplies, type, DropDetailValuables)) {
        return GetHatakeItemList(app, kOnlyItemsInBag, index_in_group(DropDetailSupplies, type));
    }
    if (is_between(MenuHatakeSupplies, type, MenuHatakeValuables)) {
        return GetHatakeItemList(app, kOnlyItemsInBag, index_in_group(MenuHatakeSupplies, type));
    }
    const bool just_received =
        type == BattleDropItem || type == MenuTrophyItem || type == MenuHatakeItem;
    if (just_received) return GetHatakeItemList(app, !kOnlyItemsInBag, received_category::all);
    // Any type not handled above is taken for a pot tab; one that `pot_tab_of` never returns
    // yields an empty list.
    return GetEnaziTuboList(app, type);
}

HaveItems GetEnaziTuboList(const GameLib& app, EItemType type) {
    HaveItems rows = listed_items(app);
    std::erase_if(rows, [&](const HaveItem& row) { return pot_tab_of(row.ItemId) != type; });
    return rows;
}

std::string_view GetEmptyText(EItemType type) {
    switch (type) {
        case MenuKyouka:
            return "強化アイテム";
        case MenuWeapon:
            return "武器";
        case MenuArmor:
            return "防具";
        case MenuOrnament:
        case MenuEquipOrnament:
            return "装飾品";
        case MenuValuables:
            return "貴重品";
        case EItemType::KyoukaMajyoyaku:
            return "魔女薬";
        default:
            // Also the answer for types without a case of their own, such as those of the battle
            // and pot lists.
            return "消耗品";
    }
}

std::string_view HowToGet(EItemType type) {
    return type == MenuValuables ? message::story_brings_them : message::things_come_from;
}

}  // namespace seirinki::XdGUI
