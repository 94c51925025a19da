#pragma once

#include <map>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "party/items.h"
#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

// clang-format off
/// The sets of tabs that lists can have.
enum class EComTab {
    None = -1, ItemBattle, ItemReward, ItemMenu, ItemGatya, StrategyMenu, KyoukaMenu, KyoukaMenu2, SkillMenu,
    MagicMenu, SkillBattle, MagicBattle, MSAllBattle, CustomMan, CustomStr, CustomArmMan, CustomArmStr,
    CustomArmDis, CustomArmFav, StatusChar, TrophyMenu, Quest, Hosiban, EquipWeapon, EquipArmor, EquipAce,
    EquipMagyoku, EquipRunic, CustomMaterialWep, DrawOnlyTab, DropDetail, HatakeDetail, CustomMain,
    JinkeiMenu, ItemComposter, TabSkill, EquipRing,
};

/// A tab, named after the contents of its list.
enum class ETabType {
    None = -1, Supplies, Kyouka, Weapon, Armor, Ornament, Valuables, Magyoku, Tactics, Procession,
    KyoukaMajyoyaku, KyoukaSkill, KyoukaHyousei, SkillAttributeHi, SkillAttributeMizu, SkillAttributeKaze,
    SkillAttributeTuti, SkillAttributeHikari, SkillAttributeYami, SkillUnique, SkillSpecial, CustomMan,
    CustomStr, CustomArmMan, CustomArmStr, CustomArmDis, CustomArmFav, PartyMember, SpcSupplies,
    SuppliesHp, SuppliesMp, SuppliesOther, SuppliesSupport, SuppliesAttack, QuestStory, QuestQuest,
    KyoukaHosiban, EquipWeapon, EquipArmor, EquipAce, EquipMagyoku, EquipRunic, CustomFavWep1,
    CustomFavWep2, CustomFavWep3, CustomFavWep4, CustomFavWep5, CustomFavWep6, CustomFavArm, Versatility,
    ZakkaSupplies, ShopBuguWep, ShopBuguArm, ShopGuildItem, ShopGuildBugu, Jinkei, ComposterSupplies,
    ComposterWeapon, ComposterArmor, ComposterOrnament, Help, Options, EquipRing,
};

/// The contents of an item list.
enum class EItemType : int {
    MenuSupplies, MenuKyouka, MenuWeapon, MenuArmor, MenuOrnament, MenuValuables,
    GatyaWeapon, GatyaArmor, GatyaOrnament, GatyaValuables,
    GatyaResultWeapon, GatyaResultArmor, GatyaResultOrnament, GatyaResultValuables,
    BattleSupplies, BattleSuppliesMp, BattleSuppliesOther, BattleSuppliesSupport, BattleSuppliesAttack,
    BattleDropItem, DropDetailSupplies, DropDetailKyouka, DropDetailWeapon, DropDetailArmor,
    DropDetailOrnament, DropDetailValuables,
    MenuEquipWeapon, MenuEquipArmor, MenuEquipOrnament, KyoukaMajyoyaku,
    MenuCustomManWeapon, MenuCustomManArmor, MenuCustomStrWeapon, MenuCustomStrArmor,
    MenuCustomMaterialWeapon, MenuCustomMaterialArmor, MenuTrophyItem, MenuHatakeItem,
    MenuHatakeSupplies, MenuHatakeKyouka, MenuHatakeWeapon, MenuHatakeArmor, MenuHatakeOrnament,
    MenuHatakeValuables, ComposterSupplies, ComposterWep, ComposterArm, ComposterOrnament,
};

// clang-format on

/// The tabs of lists, the screens that they open, and the positions at which the player left the
/// lists.
namespace Tab {

struct State {
    /// The tabs of a shop. While they are set, they replace all sets of tabs.
    std::optional<std::vector<ETabType>> TabSetCreate;
    int m_SelectNo = -1;
    std::map<ETabType, std::pair<int, int>> m_StoredInfo;  ///< first visible row, selected row
};

// Sets the tabs of a shop or of the pot (activities/energy_pot.h), and returns the first one. They
// replace all sets of tabs until `InitPrefabTab` is called.
ETabType GeneratePrefabTab(GameLib& app, std::vector<ETabType> tabs);
/// Makes the tabs for a list of items and returns the first one. Not called yet.
ETabType GeneratePrefabTabFromItem(GameLib& app, std::span<const int> items, int shop_no = -1,
                                   int shop_lv = -1);
void InitPrefabTab(GameLib& app);

int GetMax(GameLib& app, EComTab mode);
ETabType GetType(GameLib& app, EComTab mode, int index);
/// Returns the screen that shows a tab, or None if there is none.
EPrefab GetPrefab(GameLib& app, ETabType type);
/// Returns the Japanese and the English name of a tab, or empty strings if it has no name.
std::pair<std::string_view, std::string_view> GetText(ETabType type);

/// The phase of the tab bar: either a set of tabs (`tab`), or where a list was opened from (`call`,
/// see `ECall`).
struct TabBarPhase {
    EComTab tab = EComTab::None;
    int call = 0;
};
int ComTab2Int(const TabBarPhase& phase);  ///< not called yet
TabBarPhase Int2ComTab(int value);

int GetTabNo(GameLib& app);
void SetTabNo(GameLib& app, int no);
/// Call this before a screen is created. If it is the tab bar, its first tab becomes the selected
/// one.
void TabNoReset(GameLib& app, EPrefab screen);
ETabType Int2TabType(GameLib& app, int value);
/// Returns the kind of items that a tab lists.
EItemType ChangeItemType(ETabType type);
int GetSkillIconIndex(ETabType type);  ///< not called yet

// The first visible row and the selected row of each list when the player last left its tab.
void InitStoredInfoAll(GameLib& app);
void SetStoredInfo(GameLib& app, ETabType type, int index, int selected);
std::pair<int, int> GetStoredInfo(GameLib& app, ETabType type, std::pair<int, int> fallback = {});

/// Opens the screen of a tab on a layer, in place of the previous screen.
void SelectTab(GameLib& app, int layer, ETabType type, int phase, std::vector<int> phaseArray = {});
/// Like the overload above, but passes the tab on to its screen, because several tabs share a
/// screen. The phase of the layer doesn't change.
void SelectTab(GameLib& app, int layer, ETabType type);

// Not called yet.

/// Returns the tabs for goods of these groups, in a fixed order. `shop_no` and `shop_lv` are -1 for
/// lists that don't belong to a shop.
std::vector<ETabType> tabs_for_items(const std::vector<ItemGroup>& groups, int shop_no,
                                     int shop_lv);

}  // namespace Tab
}  // namespace seirinki::XdGUI
