#include "ui/data/item_lists.h"

#include <algorithm>

#include "state/game_lib.h"
#include "ui/data/work_goods.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {
namespace {

using enum EItemType;

EItemType after(EItemType first, int steps) {
    return static_cast<EItemType>(static_cast<int>(first) + steps);
}

/// How far a kind lies behind the first of its group; 0 when it isn't in it.
int steps_from(EItemType first, EItemType type) {
    return static_cast<int>(type) - static_cast<int>(first);
}

bool between(EItemType first, EItemType type, EItemType last) {
    return first <= type && type <= last;
}

/// Lists that have only weapons, armour and ornaments.
EItemType gear_of(ETabType tab, EItemType first) {
    if (tab == ETabType::Weapon) return first;
    if (tab == ETabType::Armor) return after(first, 1);
    return tab == ETabType::Ornament ? after(first, 2) : MenuSupplies;
}

EItemType custom_gear(ETabType tab) {
    if (tab == ETabType::CustomFavArm) return MenuCustomStrArmor;
    const bool weapon = tab >= ETabType::CustomFavWep1 && tab <= ETabType::CustomFavWep6;
    return weapon ? MenuCustomStrWeapon : MenuSupplies;
}

/// Supplies to valuables.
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

EItemType GetItemType(GameLib& app, EItemView view, std::span<const int> phaseArray,
                      int itemUseType, int callMode) {
    const bool shop = callMode != 0 && callMode != ItemListMode::GatyaList;
    if (shop) return Tab::ChangeItemType(Tab::Int2TabType(app, Tab::GetTabNo(app)));
    const auto tab_or = [&](ETabType otherwise) {
        return phaseArray.empty() ? otherwise : static_cast<ETabType>(phaseArray[0]);
    };
    const int tab = static_cast<int>(GetTabType(phaseArray));
    switch (view) {
        case EItemView::Menu:
        case EItemView::Reward:
            return after(MenuSupplies, tab);
        case EItemView::Gatya:
            return gear_of(tab_or(ETabType::Weapon), GatyaWeapon);
        case EItemView::GatyaResult:
            return gear_of(tab_or(ETabType::Weapon), GatyaResultWeapon);
        case EItemView::Battle:
        case EItemView::Makaizou:
            return after(BattleSupplies, itemUseType);
        case EItemView::DropDetail:
            return after(DropDetailSupplies, tab);
        case EItemView::DropHatake:
        case EItemView::DropTrophy:
            return after(MenuHatakeSupplies, tab);
        case EItemView::CustomMain:
            return custom_gear(tab_or(ETabType::CustomFavWep1));
        case EItemView::MenuEquip:
            if (tab == static_cast<int>(ETabType::Weapon)) return MenuEquipWeapon;
            return tab == static_cast<int>(ETabType::Armor) ? MenuEquipArmor : MenuSupplies;
        case EItemView::MenuEquipAce:
            return MenuEquipOrnament;
        case EItemView::KyoukaMajyoyaku:
            return EItemType::KyoukaMajyoyaku;
        default:
            return MenuSupplies;
    }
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

std::string_view GetEmptyText(EItemType type) {
    switch (type) {
        case MenuKyouka:
            return "強化アイテム";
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
    return type == MenuValuables ? "物語を進めると手に入ります。"
                                 : "お店や宝箱、戦いで手に入ります。";
}

}  // namespace seirinki::XdGUI
