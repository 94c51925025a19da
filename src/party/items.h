#pragma once

#include <string>
#include <string_view>

#include "party/item_ids.h"

// The party's items. The bag holds up to 99 of each. Weapons and armour are stored as single pieces
// instead (`party/gear.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kMaxItemCount = 99;

/// The number of different items in the game.
int item_count();

/// Read and change the number of an item in the bag. `item_set` and `item_add` don't check the
/// limit of 99.
int item_get(const GameLib& app, int item);
void item_set(GameLib& app, int item, int count);
void item_add(GameLib& app, int item, int count);

/// What `item_chk` does with an item. The caller stores the amount in `GameLib::item_chk_cnt`
/// first.
enum class ItemAction : int {
    remove,
    add,
    check_amount,  ///< checks whether the party has the given amount
    check_room,    ///< checks whether the given amount fits into the bag
    add_silently,
    add_unique,  ///< adds an item that the player can get only once, even if the bag is full
};
/// Adds, removes or checks an item, as `action` says. Returns 1 if the party has the item, or for
/// `check_amount` at least the given amount. Scripts read the result from `saved::item_status`: 0 =
/// none, 1 = some, 2 = no room for more. Also stores the item's name for the next message and
/// resets the amount to 1. New weapons and armour get the level and slots in `tbox_wep_param` or
/// `tbox_amr_param`.
int item_chk(GameLib& app, int item, ItemAction action);
/// Adds `amount` of an item as `item_chk` does, or removes them if it is negative.
int AddItem(GameLib& app, int item, int amount);

/// Returns how many of an item the party has, including those being worn.
int get_have_item_num(const GameLib& app, int item);
/// Returns how many more of an item the party can take.
int ItemGetEmpty(const GameLib& app, int item);
/// Returns how many more of an item fit into the bag; not for weapons and armour. Accessories being
/// worn count as if they were in the bag, even if their wearer isn't in the party.
int bag_room(const GameLib& app, int item);

/// Rebuilds the list of held items in the order of their ids. Items found later are appended.
void have_item_list_init(GameLib& app);
/// Removes items that the party no longer has from the list of held items.
void have_item_list_reset(GameLib& app);

std::string_view GetItemName(int item);
/// Returns the name and, if it isn't 1, the number of items: "ヒールドロップ×３".
std::string counted_item_name(int item, int count);
int GetItemPrice(int item);
int get_item_icon(int item);
/// The category of an item in shops and lists.
enum class ItemGroup : int {
    weapon,
    armour,
    consumable,
    enhancer,
    accessory,
    key_item,
    none,
    gold
};
ItemGroup GetItemGrp(int item);
/// Whether an item can be used from the menu.
bool IsUseItem(int item);
/// Returns the group of an item: 0 = ordinary items, 1 = weapons, 2 = armour and accessories, 321 =
/// key items.
int get_item_group(int item);

/// The highest level of a weapon or armour.
constexpr int GetSoubiLvMax() { return 99; }

// Not called yet: the function below.

/// Returns the index of an item or skill in `GameLib::have_item_list`, or -1 if it isn't there.
/// That list contains either items or skills.
int have_item_list_idx_get(const GameLib& app, int id);

}  // namespace seirinki
