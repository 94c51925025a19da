#pragma once

namespace seirinki {
struct GameLib;

// What enemies drop. Drops are collected in a list during the battle, and go into the bag when it
// is won.

/// Draws what a fallen enemy drops, if anything.
void BtlEmyDropItemSet(GameLib& app, int idx);
/// Adds one of an enemy's three prizes to the list: `tier` is 0 for the usual, 1 for the rare, 2
/// for the best. `second` tells that the enemy has dropped another one just before.
void BtlEmyItemDropSet(GameLib& app, int idx, int tier, bool second = false);
/// Adds anything else that the party wins to the list, and to the bag at once.
void add_won_item(GameLib& app, int item);
/// Adds a star stone to the list only: it has been paid to the player already.
void show_won_stone(GameLib& app);

/// Joins equal items of the list to stacks, as the result shows them. Weapons and armour stay
/// apart.
void DropItemPack(GameLib& app);

/// Puts all drops from the list into the bag. Those without room are lost, except for weapons and
/// armour from story fights.
void take_drops(GameLib& app);

/// A weapon or armour that was found. Its own level depends on all of this.
struct FoundPiece {
    int item;
    int level;  ///< of the enemy
    int tier;
    int finder;  ///< party slot, or -1
};
/// Puts a found piece into the bag. Returns its position there, or -1 when there is no room.
int add_found_piece(GameLib& app, const FoundPiece& piece);

}  // namespace seirinki
