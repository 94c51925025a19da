#include "ui/framework/item_phase.h"

#include <algorithm>
#include <array>

#include "ui/framework/bridge_dialogs.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kNone = 0xfff;  ///< in the place of an item or skill

// The first of the inventories of each kind; the tabs follow in their order.
constexpr int kGatya = 6, kGatyaResult = 10, kBattle = 14, kDropDetail = 20, kEquipWeapon = 26,
              kEquipArmor = 27, kEquipOrnament = 28, kMajyoyaku = 29, kCustomWeapon = 32,
              kCustomArmor = 33, kDrop = 38;

/// Weapons, armour and ornaments of a list that has only these.
int gear_of(ETabType tab, int first) {
    if (tab == ETabType::Weapon) return first;
    if (tab == ETabType::Armor) return first + 1;
    return tab == ETabType::Ornament ? first + 2 : 0;
}

/// All tabs of a menu from `first` on; supplies for any other.
int stock_of(ETabType tab, int first) {
    const bool known = tab >= ETabType::Kyouka && tab <= ETabType::Valuables;
    return known ? first + static_cast<int>(tab) : first;
}

}  // namespace

int ComposePhase(const ItemPhase& phase) {
    const int low = phase.mode * 100 + static_cast<int>(phase.type);
    if (phase.itemId < 0) return kNone << 16 | low;
    return static_cast<int>(static_cast<unsigned>(phase.itemUseType) << 28 |
                            static_cast<unsigned>(phase.itemId & kNone) << 16 |
                            static_cast<unsigned>(low));
}

ItemPhase DecomposeItemPhase(int phase) {
    const auto bits = static_cast<unsigned>(phase);
    const int low = static_cast<int>(bits & 0xffff), high = static_cast<int>(bits >> 16);
    ItemPhase parts{low / 100, static_cast<EItemView>(low % 100)};
    if (high == kNone) return parts;
    parts.itemId = high & kNone;
    parts.itemUseType = high >> 12;
    return parts;
}

int ComposePhase(const SkillPhase& phase) {
    const int skill = phase.skillId < 0 ? kNone : phase.skillId & kNone;
    return (phase.charId & 0xf) | skill << 4 | (phase.type & 0x7f) << 16 | phase.isBattle << 23;
}

SkillPhase DecomposeSkillPhase(int phase) {
    const int skill = phase >> 4 & kNone;
    return {phase & 0xf, phase >> 16 & 0x7f, skill == kNone ? -1 : skill, (phase >> 23 & 1) != 0};
}

bool IsShopBuyMode(ECall mode) { return IsShopMode(mode) && mode != ECall::ShopSellItem; }

bool IsShopSellMode(ECall mode) {
    return mode == ECall::ShopSellItem || mode == ECall::ShopGuildSellItem;
}

bool IsShopMode(ECall mode) {
    constexpr std::array kModes{ECall::ShopSellItem,     ECall::ShopBuyItem, ECall::ShopBuyKakin,
                                ECall::ShopGuild,        ECall::ShopZakkaya, ECall::ShopGuildSeed,
                                ECall::ShopGuildSellItem};
    return std::ranges::find(kModes, mode) != kModes.end();
}

int GetItemType(GameLib& app, EItemView view, std::span<const int> phaseArray, int itemUseType,
                int callMode) {
    const bool shop = callMode != 0 && callMode != ItemListMode::GatyaList;
    if (shop) return Tab::ChangeItemType(Tab::Int2TabType(app, Tab::GetTabNo(app)));
    const auto tab_or = [&](ETabType otherwise) {
        return phaseArray.empty() ? otherwise : static_cast<ETabType>(phaseArray[0]);
    };
    switch (view) {
        case EItemView::Menu:
        case EItemView::Reward:
            return stock_of(tab_or(ETabType::Supplies), 0);
        case EItemView::Gatya:
            return gear_of(tab_or(ETabType::Weapon), kGatya);
        case EItemView::GatyaResult:
            return gear_of(tab_or(ETabType::Weapon), kGatyaResult);
        case EItemView::Battle:
        case EItemView::Makaizou:
            return kBattle + itemUseType;
        case EItemView::DropDetail:
            return stock_of(tab_or(ETabType::Supplies), kDropDetail);
        case EItemView::DropHatake:
        case EItemView::DropTrophy:
            return stock_of(tab_or(ETabType::Supplies), kDrop);
        case EItemView::CustomMain: {
            const ETabType tab = tab_or(ETabType::CustomFavWep1);
            if (tab == ETabType::CustomFavArm) return kCustomArmor;
            const bool weapon = tab >= ETabType::CustomFavWep1 && tab <= ETabType::CustomFavWep6;
            return weapon ? kCustomWeapon : 0;
        }
        case EItemView::MenuEquip: {
            const ETabType tab = tab_or(ETabType::None);
            return tab == ETabType::Weapon  ? kEquipWeapon
                   : tab == ETabType::Armor ? kEquipArmor
                                            : 0;
        }
        case EItemView::MenuEquipAce:
            return kEquipOrnament;
        case EItemView::KyoukaMajyoyaku:
            return kMajyoyaku;
        default:
            return 0;
    }
}

bool IsBukiMode(int itemType) {
    constexpr std::array kWeapons{2, 30, 6, 10, 34, 32, 26, 22, 40};
    return std::ranges::find(kWeapons, itemType) != kWeapons.end();
}

std::string_view GetEmptyText(int itemType) {
    switch (itemType) {
        case 1:
            return "強化アイテム";
        case 4:
        case kEquipOrnament:
            return "装飾品";
        case 5:
            return "貴重品";
        case kMajyoyaku:
            return "魔女薬";
        default:
            return "消耗品";
    }
}

std::string_view GetTitleText(EItemView view) {
    switch (view) {
        case EItemView::CustomMain:
            return "魔改造";
        case EItemView::MenuEquipAce:
        case EItemView::MenuEquipMagyoku:
            return "装　備";
        case EItemView::KyoukaMajyoyaku:
            return "魔女薬";
        case EItemView::Makaizou:
            return "アイテム魔改造";
        default:
            return "アイテム";
    }
}

void DialogSelectQuantity(GameLib& app, std::function<void()> action, std::string text,
                          std::vector<int> phaseArray) {
    Bridge::ask_locked(app, EDialog::Dialog_Select_Quantity,
                       {.text = std::move(text), .param = std::move(phaseArray)},
                       [action = std::move(action)](int result) {
                           if (result == 0 && action) action();
                       });
}

}  // namespace seirinki::XdGUI
