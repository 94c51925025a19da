/*
 * Decides which tabs a list has, which screen a tab opens and where the player left each list.
 * Sets of tabs normally come from a fixed table, but a list made by `GeneratePrefabTab` replaces
 * them until `InitPrefabTab` removes it. While that list is set, it also switches `GetPrefab` to
 * the shop screens and changes how `Int2TabType` reads a number. `SelectTab` looks up the screen
 * through `GetPrefab` and hands it to the bridge. The list, the selected tab and the stored rows
 * are kept in the screen state of the app.
 */
#include "ui/framework/tabs.h"

#include <algorithm>
#include <array>

#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Tab {
namespace {

using enum ETabType;
using Prefab = EPrefab;

// clang-format off
const std::map<EComTab, std::vector<ETabType>> kTabSets{
    {EComTab::ItemBattle, {SuppliesHp, SuppliesMp, SuppliesOther, SuppliesSupport, SuppliesAttack}},
    {EComTab::ItemReward, {Supplies, Ornament, Valuables}},
    {EComTab::ItemMenu, {Supplies, Kyouka, Weapon, Armor, Ornament, Valuables}},
    {EComTab::ItemGatya, {Weapon, Armor, Ornament}},
    {EComTab::StrategyMenu, {Tactics, Procession}},
    {EComTab::KyoukaMenu, {KyoukaMajyoyaku, KyoukaSkill}},
    {EComTab::KyoukaMenu2, {KyoukaMajyoyaku, KyoukaSkill, KyoukaHyousei}},
    {EComTab::SkillMenu, {SkillAttributeHi, SkillAttributeMizu, SkillAttributeTuti, SkillAttributeKaze, SkillUnique}},
    {EComTab::MagicMenu, {SkillAttributeHi, SkillAttributeMizu, SkillAttributeTuti, SkillAttributeKaze, SkillUnique}},
    {EComTab::MSAllBattle, {SkillAttributeHi, SkillAttributeMizu, SkillAttributeTuti, SkillAttributeKaze, SkillUnique}},
    {EComTab::SkillBattle, {SkillUnique}},
    {EComTab::MagicBattle, {SkillAttributeHi, SkillAttributeMizu, SkillAttributeKaze, SkillAttributeTuti, SkillAttributeHikari, SkillAttributeYami}},
    {EComTab::CustomMan, {CustomMan}},
    {EComTab::Quest, {QuestStory, QuestQuest}},
    {EComTab::Hosiban, {KyoukaHosiban}},
    {EComTab::EquipWeapon, {EquipWeapon}},
    {EComTab::EquipArmor, {EquipArmor}},
    {EComTab::EquipRing, {EquipRing}},
    {EComTab::EquipAce, {EquipAce}},
    {EComTab::EquipMagyoku, {EquipMagyoku}},
    {EComTab::EquipRunic, {EquipRunic}},
    {EComTab::CustomMain, {CustomFavWep1, CustomFavWep2, CustomFavWep3, CustomFavWep4, CustomFavWep5, CustomFavWep6, CustomFavArm}},
    {EComTab::JinkeiMenu, {Tactics, Jinkei}},
};

/// The names of a tab, and the screens that show it in menus and in shops.
struct TabInfo {
    ETabType type;
    std::string_view japanese = {}, english = {};
    EPrefab menu_screen = Prefab::None, shop_screen = Prefab::None;
};
// A tab may lack one screen or both. The pot's tabs at the end have only a shop screen, so they
// open only while `TabSetCreate` is set.
constexpr TabInfo kTabInfos[] = {
    {Supplies, "消耗品", "Supplies", Prefab::Menu01_item, Prefab::Menu01_itemShop},
    {Kyouka, "強化", "Strengthen", Prefab::Menu01_item, Prefab::Menu01_itemShop},
    {Weapon, "武器", "Weapon", Prefab::Menu01_ItemBugu, Prefab::Menu01_ItemBuguShop},
    {Armor, "防具", "Armor", Prefab::Menu01_ItemBugu, Prefab::Menu01_ItemBuguShop},
    {Ornament, "装飾品", "Ornament", Prefab::Menu01_item, Prefab::Menu01_itemShop},
    {Valuables, "貴重品", "Valuables", Prefab::Menu01_item, Prefab::Menu01_itemShop},
    {Tactics, "作戦", "Tactics", Prefab::Menu09_strategy02},
    {Procession, "隊列", "Procession", Prefab::Menu09_Strategy},
    {KyoukaMajyoyaku, "魔女薬", "Doping", Prefab::Menu01_item},
    {KyoukaSkill, "スキル", "Skill", Prefab::Menu09_strategy02},
    {KyoukaHyousei, "氷精", "Icefairy", Prefab::Menu09_strategy02},
    {CustomMan, "装備製造", "Manufacture"},
    {CustomStr, "強化", "Strengthen"},
    {SpcSupplies, "商品", "Supplies", Prefab::Menu01_itemShop, Prefab::Menu01_itemShop},
    {ZakkaSupplies, "商品", "Supplies", Prefab::Menu01_itemShop, Prefab::Menu01_itemShop},
    {ShopGuildItem, "商品", "Supplies", Prefab::Menu01_itemShop, Prefab::Menu01_itemShop},
    {ShopGuildBugu, "商品", "Supplies", Prefab::Menu01_ItemBuguShop, Prefab::Menu01_ItemBuguShop},
    {ShopBuguWep, "武器", "Supplies", Prefab::Menu01_ItemBuguShop, Prefab::Menu01_ItemBuguShop},
    {ShopBuguArm, "防具", "Supplies", Prefab::Menu01_ItemBuguShop, Prefab::Menu01_ItemBuguShop},
    {SuppliesHp, "HP回復", "HP回復"},
    {SuppliesMp, "EP回復", "EP回復"},
    {SuppliesOther, "その他回復", "その他回復"},
    {SuppliesSupport, "サポート", "サポート"},
    {SuppliesAttack, "攻撃系", "攻撃系"},
    {QuestStory, "ストーリー", "Story"},
    {QuestQuest, "クエスト", "Quest"},
    {KyoukaHosiban, "星盤", "StarDisk"},
    {EquipWeapon, "武器", "武器"},
    {EquipArmor, "防具", "防具"},
    {EquipRing, "リング", "リング"},
    {EquipAce, "装飾品", "装飾品"},
    {EquipMagyoku, "魔玉", "魔玉"},
    {EquipRunic, "ルーン", "ルーン"},
    {CustomFavWep1, "剣", "剣", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavWep2, "短剣", "短剣", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavWep3, "斧", "斧", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavWep4, "グローブ", "グローブ", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavWep5, "杖", "杖", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavWep6, "銃", "銃", Prefab::Menu01_ItemBuguKyouka},
    {CustomFavArm, "防具", "Armor", Prefab::Menu01_ItemBuguKyouka},
    {Jinkei, "陣形", "陣形", Prefab::Menu09_Jinkei},
    {ComposterSupplies, "消耗品", "消耗品", Prefab::None, Prefab::Menu06_Tubo_ItemSelect},
    {ComposterOrnament, "装飾品", "装飾品", Prefab::None, Prefab::Menu06_Tubo_ItemSelect},
    {ComposterWeapon, "武器", "武器", Prefab::None, Prefab::Menu06_Tubo_BuguSelect},
    {ComposterArmor, "防具", "防具", Prefab::None, Prefab::Menu06_Tubo_BuguSelect},
};
// clang-format on

State& tab_state(GameLib& app) { return screen_state(app).tabs; }

TabInfo tab_info(ETabType type) {
    const auto found = std::ranges::find(kTabInfos, type, &TabInfo::type);
    // A tab without an entry gets empty names and no screens. Returning a copy allows this
    // fallback; the names stay valid because they refer to string literals.
    return found == std::end(kTabInfos) ? TabInfo{type} : *found;
}

const std::vector<ETabType>& tabs_of(GameLib& app, EComTab mode) {
    static const std::vector<ETabType> none;
    // A shop's list wins even if it is empty, and `mode` is then ignored. The returned reference
    // points into the state, so don't keep it across `GeneratePrefabTab` or `InitPrefabTab`.
    if (tab_state(app).TabSetCreate) return *tab_state(app).TabSetCreate;
    const auto found = kTabSets.find(mode);
    return found == kTabSets.end() ? none : found->second;
}

ETabType tab_at(const std::vector<ETabType>& tabs, int index) {
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    // With three tabs, 2 gives the last one, while 3 and -1 give None.
    const auto tab_index = static_cast<std::size_t>(index);
    return tab_index < tabs.size() ? tabs[tab_index] : None;
}

/// Numbers of the shops that have tabs of their own.
enum ShopNumber : int { kSpecialShop = 99, kGuildGearShop = 998, kGuildShop = 999 };

/// Returns the group under which a shop lists items of `group`. The guild shop lists everything
/// with the consumables, and the special shop everything except weapons and armour.
ItemGroup listed_group(ItemGroup group, int shop_no) {
    const bool is_gear = group == ItemGroup::weapon || group == ItemGroup::armour;
    // For example, an accessory in shop 99 is listed as a consumable, but a weapon there stays a
    // weapon. In shop 999, both become consumables.
    const bool counts_as_supply = shop_no == kGuildShop || (shop_no == kSpecialShop && !is_gear);
    return counts_as_supply ? ItemGroup::consumable : group;
}

/// Returns the tab for consumables.
ETabType supply_tab(int shop_no, int shop_lv) {
    switch (shop_no) {
        case kGuildShop:
            return ShopGuildItem;
        case kGuildGearShop:
            return ShopGuildBugu;
        case kSpecialShop:
            return SpcSupplies;
        default:
            // The level matters only for shops without a number of their own. The default of -1
            // for both arguments gives `Supplies`.
            return shop_lv >= 1 ? ZakkaSupplies : Supplies;
    }
}

}  // namespace

ETabType GeneratePrefabTab(GameLib& app, std::vector<ETabType> tabs) {
    tab_state(app).TabSetCreate = std::move(tabs);
    // `tabs` has been moved from, so the first tab is read from the state. An empty list still
    // counts as set: the result is `Supplies`, but `GetMax` returns 0.
    return tab_state(app).TabSetCreate->empty() ? Supplies : tab_state(app).TabSetCreate->front();
}

// Tests for each group in turn, so the order of the input doesn't matter and duplicates add no
// second tab. Weapons and accessories in shop 99 give `SpcSupplies` and `Weapon`; in shop 999 they
// give just `ShopGuildItem`.
std::vector<ETabType> tabs_for_items(const std::vector<ItemGroup>& groups, int shop_no,
                                     int shop_lv) {
    const auto has_group = [&](ItemGroup wanted) {
        return std::ranges::any_of(
            groups, [&](ItemGroup group) { return listed_group(group, shop_no) == wanted; });
    };
    std::vector<ETabType> tabs;
    if (has_group(ItemGroup::consumable)) tabs.push_back(supply_tab(shop_no, shop_lv));
    if (has_group(ItemGroup::enhancer)) tabs.push_back(Kyouka);
    if (has_group(ItemGroup::weapon)) tabs.push_back(Weapon);
    if (has_group(ItemGroup::armour)) tabs.push_back(Armor);
    if (has_group(ItemGroup::accessory)) tabs.push_back(Ornament);
    // Key items and gold share one tab, so both are tested together to avoid adding it twice.
    if (has_group(ItemGroup::key_item) || has_group(ItemGroup::gold)) tabs.push_back(Valuables);
    return tabs;
}

ETabType GeneratePrefabTabFromItem(GameLib& app, std::span<const int> items, int shop_no,
                                   int shop_lv) {
    std::vector<ItemGroup> groups;
    for (const int item : items) groups.push_back(GetItemGrp(item));
    return GeneratePrefabTab(app, tabs_for_items(groups, shop_no, shop_lv));
}

void InitPrefabTab(GameLib& app) { tab_state(app).TabSetCreate.reset(); }

int GetMax(GameLib& app, EComTab mode) { return static_cast<int>(tabs_of(app, mode).size()); }

ETabType GetType(GameLib& app, EComTab mode, int index) {
    return tab_at(tabs_of(app, mode), index);
}

EPrefab GetPrefab(GameLib& app, ETabType type) {
    const TabInfo tab = tab_info(type);
    // The choice depends on whether a shop's list is set, not on whether it contains `type`.
    // `Weapon` gives `Menu01_ItemBuguShop` with a list and `Menu01_ItemBugu` without one.
    return tab_state(app).TabSetCreate ? tab.shop_screen : tab.menu_screen;
}

std::pair<std::string_view, std::string_view> GetText(ETabType type) {
    const TabInfo tab = tab_info(type);
    return {tab.japanese, tab.english};
}

int ComTab2Int(const TabBarPhase& phase) {
    // The set of tabs takes precedence, and `call` is dropped if both are given. To be read back
    // by `Int2ComTab`, a `call` must be greater than `ComTabEnd`.
    return phase.tab == EComTab::None ? phase.call : static_cast<int>(phase.tab);
}

TabBarPhase Int2ComTab(int value) {
    // Both meanings share one range of numbers: values up to and including `ComTabEnd` are sets of
    // tabs, so 2 is read as `ItemMenu`.
    const bool is_call = value > static_cast<int>(ECall::ComTabEnd);
    if (is_call) return {.call = value};
    return {.tab = static_cast<EComTab>(value)};
}

// The number is -1 until a tab has been selected, which counts as the first tab here.
int GetTabNo(GameLib& app) { return std::max(tab_state(app).m_SelectNo, 0); }

void SetTabNo(GameLib& app, int no) { tab_state(app).m_SelectNo = no; }

void TabNoReset(GameLib& app, EPrefab screen) {
    if (screen == Prefab::Menu_ComTab) tab_state(app).m_SelectNo = 0;
}

ETabType Int2TabType(GameLib& app, int value) {
    const auto& shop = tab_state(app).TabSetCreate;
    // With a shop's list, `value` is a position in it; otherwise it is the number of the tab
    // itself. For the list `Supplies`, `Weapon`, `Armor`, 2 means `Armor`, but without a list it
    // means `Weapon`.
    return shop ? tab_at(*shop, value) : static_cast<ETabType>(value);
}

EItemType ChangeItemType(ETabType type) {
    switch (type) {
        case ShopBuguWep:
            return EItemType::MenuWeapon;
        case ShopBuguArm:
            return EItemType::MenuArmor;
        case ComposterSupplies:
            return EItemType::ComposterSupplies;
        case ComposterWeapon:
            return EItemType::ComposterWep;
        case ComposterArmor:
            return EItemType::ComposterArm;
        case ComposterOrnament:
            return EItemType::ComposterOrnament;
        default:
            break;
    }
    // The tabs of the item menu have the same numbers as their kinds of items.
    const bool is_menu_tab = type >= Supplies && type <= Valuables;
    // The cast needs the first six values of both enums to stay in the same order: `Weapon` and
    // `MenuWeapon` are both 2. Other tabs, such as `ZakkaSupplies`, fall back to `MenuSupplies`.
    return is_menu_tab ? static_cast<EItemType>(type) : EItemType::MenuSupplies;
}

int GetSkillIconIndex(ETabType type) {
    // Indices among the icons of skill tabs.
    switch (type) {
        case SkillAttributeHi:
            return 1;
        case SkillAttributeMizu:
            return 2;
        case SkillAttributeKaze:
            return 3;
        case SkillAttributeTuti:
            return 4;
        case SkillSpecial:
            return 7;
        default:
            return 0;
    }
}

void InitStoredInfoAll(GameLib& app) { tab_state(app).m_StoredInfo.clear(); }

void SetStoredInfo(GameLib& app, ETabType type, int index, int selected) {
    // The tab is the only key, so sets that share a tab also share its position: `Ornament` has
    // one entry for both `ItemMenu` and `ItemReward`.
    tab_state(app).m_StoredInfo[type] = {index, selected};
}

std::pair<int, int> GetStoredInfo(GameLib& app, ETabType type, std::pair<int, int> fallback) {
    const auto found = tab_state(app).m_StoredInfo.find(type);
    // Looking up with `find` adds no entry, so a list that was never stored keeps getting the
    // caller's fallback.
    return found == tab_state(app).m_StoredInfo.end() ? fallback : found->second;
}

void SelectTab(GameLib& app, int layer, ETabType type, int phase, std::vector<int> phaseArray) {
    const EPrefab screen = GetPrefab(app, type);
    // Tabs such as `SuppliesHp` have no screen of their own, so selecting them leaves the layer as
    // it is.
    if (screen == Prefab::None) return;
    Bridge::XdGUIChange(
        app, {.screen = screen, .layer = layer, .phase = phase, .param = std::move(phaseArray)});
}

void SelectTab(GameLib& app, int layer, ETabType type) {
    // `Weapon` and `Armor` both open `Menu01_ItemBugu` in menus; the parameter, 2 or 3, tells that
    // screen which one was chosen.
    SelectTab(app, layer, type, Bridge::GetPhase(app, layer), {static_cast<int>(type)});
}

}  // namespace seirinki::XdGUI::Tab
