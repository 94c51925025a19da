#pragma once

#include <string_view>

#include "party/item_ids.h"

// The items that the party carries. They are counted, up to 99 of each; weapons and armour are
// single pieces (`party/gear.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kMostOfAnItem = 99;

/// How many kinds of items there are.
int item_count();

/// How many of an item the party has; of an armour, how many pieces are in the bag. `item_set` and
/// `item_add` don't check the limit of 99.
int item_get(const GameLib& app, int item);
void item_set(GameLib& app, int item, int count);
void item_add(GameLib& app, int item, int count);

/// What `item_chk` does with an item. The amount is in `item_chk_cnt`.
enum class ItemDeed : int {
    remove,
    add,
    ask,           ///< does the party have that many?
    ask_for_room,  ///< is there room for that many?
    add_quietly,
    give,  ///< adds a thing that comes only once, even to a full bag
};
/// Adds or removes an item, or asks about it; returns 1 for yes. Also stores the answer for scripts
/// (`item_status`) and the item's name for the next message, and sets the amount back to 1. New
/// weapons and armour get the level and slots in `tbox_wep_param` or `tbox_amr_param`.
int item_chk(GameLib& app, int item, ItemDeed deed);
/// Adds `amount` of an item as `item_chk` does, or removes them if it is negative.
int AddItem(GameLib& app, int item, int amount);

/// How many of an item the party has, with or without those being worn.
int get_have_item_num(const GameLib& app, int item, bool without_worn = false);
/// How many more of an item the party may have.
int ItemGetEmpty(const GameLib& app, int item);
/// How many more of a counted item fit into the bag. Accessories that a character wears take up
/// room in it, also those of characters who aren't in the party.
int room_in_bag(const GameLib& app, int item);

/// Builds the list of held items anew. Items that are found later are added at its end.
void have_item_list_init(GameLib& app);
/// Removes items of which none are left from the list of held items.
void have_item_list_reset(GameLib& app);

std::string_view GetItemName(int item);
int GetItemPrice(int item);
int get_item_icon(int item);
/// Where an item belongs in shops and lists.
enum class ItemGroup : int { weapon, armour, supply, enhancer, accessory, key_item, none, gold };
ItemGroup GetItemGrp(int item);
/// Whether an item can be used from the menu.
bool IsUseItem(int item);
/// The group of an item: 0 items, 1 weapons, 2 armour and accessories, 321 key items.
int get_item_group(int item);

/// The highest level of a weapon or armour.
constexpr int GetSoubiLvMax() { return 99; }

// Nobody calls these yet; each says what it is for.

/// The place of an item or a skill in the shared list `have_item_list`, which holds one or the
/// other; -1 if it isn't there.
int have_item_list_idx_get(const GameLib& app, int id);

}  // namespace seirinki
