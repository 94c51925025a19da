#pragma once

namespace seirinki {
struct GameLib;

// Items dropped by enemies. They are collected in a list during the battle, and go into the bag
// when it is won.

/// Picks at random what a fallen enemy drops, if anything.
void BtlEmyDropItemSet(GameLib& app, int idx);
/// Adds one of an enemy's three drops to the list of won items. `tier`: 0 = usual, 1 = rare,
/// 2 = best. `is_second` is true if the enemy has just dropped another item.
void BtlEmyItemDropSet(GameLib& app, int idx, int tier, bool is_second = false);
/// Adds an item that wasn't dropped by an enemy, such as a gift, to the list of won items, and
/// immediately to the bag.
void add_won_item(GameLib& app, int item);
/// Adds a star stone only to the list of won items, because the player has already received it.
void list_won_star_stone(GameLib& app);

/// Merges equal items in the list of won items into stacks, as shown on the result screen. Weapons
/// and armour stay separate.
void DropItemPack(GameLib& app);

/// Puts all drops from the list of won items into the bag. Those that don't fit are lost, except
/// for weapons and armour from story fights.
void collect_drops(GameLib& app);

/// A weapon or piece of armour that was found. Its own level depends on all of these values.
struct FoundGear {
    int item;
    int enemy_level;
    int tier;
    int finder_slot;  ///< -1 for none
};
/// Puts a found piece into the bag. Returns its position there, or -1 if there is no room.
int add_found_gear(GameLib& app, const FoundGear& gear);

}  // namespace seirinki
