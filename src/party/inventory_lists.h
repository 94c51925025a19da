#pragma once

#include <vector>

#include "common/number_types.h"
#include "party/items.h"

// Lists of items for the screens: the party's items, the goods of a shop, the items that the pot
// (activities/energy_pot.h) accepts, and items just found. Each call builds a new list.

namespace seirinki {
struct GameLib;

inline constexpr int kEquippedItemIndex = 9999;

/// A row of a list.
struct HaveItem {
    int ItemId = 0;
    int Amount = 1;     ///< how many
    int ItemIndex = 0;  ///< `kEquippedItemIndex` for the piece that the character is wearing
    int Price = 0;
    int Level = 0, LevelMax = 0;
    int Max = 0;          ///< how many more the player can take or sell
    int SoubiIndex = -1;  ///< position (`party/gear.h`); -1 if it didn't fit into the bag
    int Rarity = 0;
    int ShopHensu = -1;  ///< sold-out flag of a limited good (`IsShopSoldOut`)
    int ListIndex = 0;   ///< index of this row in `listed_items`
    int BuyCount = 0;    ///< how many the player has selected
    int HaveExp = 0;
};
using HaveItems = std::vector<HaveItem>;

// The party's items, with one function for each kind.
HaveItems GetItemUseList(const GameLib& app);
HaveItems GetItemKyoukaList(const GameLib& app);  ///< items that enhance gear
HaveItems GetItemEveList(const GameLib& app);
HaveItems GetItemWepList(const GameLib& app);
HaveItems GetItemAmrList(const GameLib& app);
HaveItems GetItemAceList(const GameLib& app);

/// The equipment that a character can wear in a slot. The piece being worn comes first.
HaveItems GetEquipWeaList(const GameLib& app, CharacterId character);
HaveItems GetEquipArmList(const GameLib& app, CharacterId character);
HaveItems GetEquipAceList(const GameLib& app, CharacterId character, int accessory_slot);

/// `GetCustom…`: the pieces that can be enhanced. `GetKyouka…`: the pieces that can be used up to
/// enhance another one.
HaveItems GetCustomWepList(const GameLib& app, CharacterId character);
HaveItems GetCustomArmList(const GameLib& app);
HaveItems GetKyoukaWepList(const GameLib& app, CharacterId character);  ///< not called yet
HaveItems GetKyoukaArmList(const GameLib& app);                         ///< not called yet

/// Items that can be used in battle, for one tab: 0 = HP, 1 = EP, 2 = others, 3 = support, 4 =
/// attack.
HaveItems GetBtlHaveItemList(const GameLib& app, int tab);
/// The categories of received items.
namespace received_category {
enum : int { all = -1, supplies, enhancers, weapons, armour, accessories, key_items };
}
/// The items that the player has just received from the thaw room or as a reward.
/// `only_items_in_bag` leaves out items that didn't fit into the bag.
HaveItems GetHatakeItemList(const GameLib& app, bool only_items_in_bag, int category);

/// Stores a list of items in the work area `Wk` while a shop or the pot is open. `listed_items` and
/// `listed_items_in` read them back.
void set_listed_items(GameLib& app, const HaveItems& items);
HaveItems listed_items(const GameLib& app);
HaveItems listed_items_in(const GameLib& app, ItemGroup group);

}  // namespace seirinki
