#include "ui/data/item_lists.h"

#include <algorithm>

#include "say/party.h"
#include "state/game_lib.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {
namespace {

using enum EItemType;

/// Returns the index of an item kind within the group that starts with `first`.
int steps_from(EItemType first, EItemType type) {
    return static_cast<int>(type) - static_cast<int>(first);
}

bool between(EItemType first, EItemType type, EItemType last) {
    return first <= type && type <= last;
}

/// Returns the party's items of one kind. `type` is a value from `MenuSupplies` to `MenuValuables`.
HaveItems held(const GameLib& app, EItemType type) {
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
    const bool known = tab >= ETabType::Kyouka && tab <= ETabType::Valuables;
    return known ? tab : ETabType::Supplies;
}

HaveItems GetItemList(const GameLib& app, EItemType type) {
    if (type <= MenuValuables) return held(app, type);
    if (between(BattleSupplies, type, BattleSuppliesAttack)) {
        return GetBtlHaveItemList(app, steps_from(BattleSupplies, type));
    }
    if (between(DropDetailSupplies, type, DropDetailValuables)) {
        return GetHatakeItemList(app, true, steps_from(DropDetailSupplies, type));
    }
    if (between(MenuHatakeSupplies, type, MenuHatakeValuables)) {
        return GetHatakeItemList(app, true, steps_from(MenuHatakeSupplies, type));
    }
    const bool just_received =
        type == BattleDropItem || type == MenuTrophyItem || type == MenuHatakeItem;
    return just_received ? GetHatakeItemList(app, false, -1) : GetEnaziTuboList(app, type);
}

HaveItems GetEnaziTuboList(const GameLib& app, EItemType type) {
    HaveItems rows = all_goods(app);
    std::erase_if(rows, [&](const HaveItem& row) {
        return type != (IsWeapon(row.ItemId)        ? ComposterWep
                        : IsArmor(row.ItemId)       ? ComposterArm
                        : row.ItemId < kFirstWeapon ? ComposterSupplies
                                                    : ComposterOrnament);
    });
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
            return "消耗品";
    }
}

std::string_view HowToGet(EItemType type) {
    return type == MenuValuables ? say::story_brings_them : say::things_come_from;
}

}  // namespace seirinki::XdGUI
