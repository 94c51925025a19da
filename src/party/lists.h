#pragma once

#include <vector>

#include "common/numbers.h"
#include "party/items.h"

// Lists of things: what the party has, what a shop offers or takes, what the pot takes, what was
// found. Screens show them as they are; they are made anew for every call.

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
    int Max = 0;          ///< how many more may be taken or sold
    int SoubiIndex = -1;  ///< where a weapon or armour lies (`party/gear.h`); found no room: -1
    int Rarity = 0;
    int ShopHensu = -1;  ///< stock mark of a limited good
    int ListIndex = 0;   ///< row of the goods that it came from
    int BuyCount = 0;    ///< chosen by the player
    int HaveExp = 0;
};
using HaveItems = std::vector<HaveItem>;

// What the party has, by kinds.
HaveItems GetItemUseList(const GameLib& app);
HaveItems GetItemKyoukaList(const GameLib& app);  ///< items that enhance gear
HaveItems GetItemEveList(const GameLib& app);
HaveItems GetItemWepList(const GameLib& app);
HaveItems GetItemAmrList(const GameLib& app);
HaveItems GetItemAceList(const GameLib& app);

/// What a character may put on, with what is worn now first.
HaveItems GetEquipWeaList(const GameLib& app, CharacterNo character);
HaveItems GetEquipArmList(const GameLib& app, CharacterNo character);
HaveItems GetEquipAceList(const GameLib& app, CharacterNo character, int accessory_slot);

/// What can be enhanced, and the pieces that can be used up for it.
HaveItems GetCustomWepList(const GameLib& app, CharacterNo character);
HaveItems GetCustomArmList(const GameLib& app);
HaveItems GetKyoukaWepList(const GameLib& app, CharacterNo character);  ///< nobody calls it yet
HaveItems GetKyoukaArmList(const GameLib& app);                         ///< nobody calls it yet

/// Items for battle by tab: HP, EP, others, support, attack.
HaveItems GetBtlHaveItemList(const GameLib& app, int tab);
/// What the thaw room or a reward has just brought; `category` -1 for all.
HaveItems GetHatakeItemList(const GameLib& app, bool only_stored, int category);

/// Puts goods into the work area `Wk`, where they stay while a shop or the pot is open.
void lay_out(GameLib& app, const HaveItems& goods);
HaveItems all_goods(const GameLib& app);
HaveItems goods_of(const GameLib& app, ItemGroup group);

}  // namespace seirinki
