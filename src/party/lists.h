#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/items.h"

// Lists of items: what the party has, what a shop sells or buys, what the pot takes, what was
// found. Screens show the rows as they are. Every call builds its list anew.

namespace seirinki {
struct GameLib;

inline constexpr int kWornNow = 9999;

/// A row of a list.
struct HaveItem {
    int ItemId = 0;
    int Amount = 1;     ///< how many
    int ItemIndex = 0;  ///< `kWornNow` for what the character wears
    int Price = 0;
    int Level = 0, LevelMax = 0;
    int Max = 0;          ///< how many more the player may take or sell
    int SoubiIndex = -1;  ///< position of the gear (`party/gear.h`); -1 if it found no room
    int Rarity = 0;
    int ShopHensu = -1;  ///< sold-out mark of a limited good (`IsShopSoldOut`)
    int ListIndex = 0;   ///< row of this good in `all_goods`
    int BuyCount = 0;    ///< how many the player has chosen
    int HaveExp = 0;
};
using HaveItems = std::vector<HaveItem>;

// The items that the party has, by kind.
HaveItems GetItemUseList(const GameLib& app);
HaveItems GetItemKyoukaList(const GameLib& app);  ///< items that enhance gear
HaveItems GetItemEveList(const GameLib& app);
HaveItems GetItemWepList(const GameLib& app);
HaveItems GetItemAmrList(const GameLib& app);
HaveItems GetItemAceList(const GameLib& app);

/// The gear that a character may put on; what the character wears now comes first.
HaveItems GetEquipWeaList(const GameLib& app, CharacterNo character);
HaveItems GetEquipArmList(const GameLib& app, CharacterNo character);
HaveItems GetEquipAceList(const GameLib& app, CharacterNo character, int accessory_slot);

/// The pieces that can be enhanced, and those that can be used up for it.
HaveItems GetCustomWepList(const GameLib& app, CharacterNo character);
HaveItems GetCustomArmList(const GameLib& app);
HaveItems GetKyoukaWepList(const GameLib& app, CharacterNo character);  ///< nobody calls it yet
HaveItems GetKyoukaArmList(const GameLib& app);                         ///< nobody calls it yet

/// Items for battle by tab: HP, EP, others, support, attack.
HaveItems GetBtlHaveItemList(const GameLib& app, int tab);
/// The items that the thaw room or a reward has just brought; `category` -1 for all. `only_stored`
/// leaves out those that found no room.
HaveItems GetHatakeItemList(const GameLib& app, bool only_stored, int category);

/// Puts goods into the work area `Wk`, where they stay while a shop or the pot is open.
void lay_out(GameLib& app, const HaveItems& goods);
HaveItems all_goods(const GameLib& app);
HaveItems goods_of(const GameLib& app, ItemGroup group);

}  // namespace seirinki
