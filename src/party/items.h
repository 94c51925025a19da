#pragma once

#include <string_view>

#include "party/item_ids.h"

// What the party carries. Items are counted, up to 99 of each; weapons and armour are single pieces
// (`party/gear.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kMostOfAnItem = 99;

/// How many kinds of items there are.
int item_count();

/// The count, and for armour the pieces in the bag. `item_set` and `item_add` know no limit.
int item_get(const GameLib& app, int item);
void item_set(GameLib& app, int item, int count);
void item_add(GameLib& app, int item, int count);

/// What `item_chk` does with as many as `item_chk_cnt` says.
enum class ItemDeed : int {
    remove,
    add,
    ask,           ///< are there as many?
    ask_for_room,  ///< would as many fit?
    add_quietly,
    give,  ///< adds what comes only once: no full bag refuses it
};
/// Adds, takes or asks for an item; 1 for yes. Leaves its answer for scripts (`item_status`) and
/// the item's name for the next message, and sets the amount back to 1. New weapons and armour take
/// what `tbox_wep_param` or `tbox_amr_param` say.
int item_chk(GameLib& app, int item, ItemDeed deed);
/// The same with the amount; below 0 it takes away.
int AddItem(GameLib& app, int item, int amount);

/// How many there are, with those that the party wears or without.
int get_have_item_num(const GameLib& app, int item, bool without_worn = false);
/// How many more there may be.
int ItemGetEmpty(const GameLib& app, int item);
/// How many more of something that is counted fit beside those that anybody wears, party or not.
int room_in_bag(const GameLib& app, int item);

/// The list of held items in the order in which they were first found.
void have_item_list_init(GameLib& app);
void have_item_list_reset(GameLib& app);

std::string_view GetItemName(int item);
int GetItemPrice(int item);
int get_item_icon(int item);
/// Where an item belongs in shops and lists.
enum class ItemGroup : int { weapon, armour, supply, enhancer, accessory, key_item, none, gold };
ItemGroup GetItemGrp(int item);
/// Whether the menu can use it.
bool IsUseItem(int item);
/// 0 items, 1 weapons, 2 armour and accessories, 321 key items.
int get_item_group(int item);

/// The highest level of a weapon or armour.
constexpr int GetSoubiLvMax() { return 99; }

// Nobody calls these yet; each says what it is for.

/// Where the shared list `have_item_list`, filled with items or skills, has one; -1 for nowhere.
int have_item_list_idx_get(const GameLib& app, int id);

}  // namespace seirinki
