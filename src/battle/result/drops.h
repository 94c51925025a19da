#pragma once

namespace seirinki {
struct GameLib;

// What enemies leave behind. It goes into a list while the battle lasts, and into the bag when it
// is won.

/// Draws what a fallen enemy drops, if anything.
void BtlEmyDropItemSet(GameLib& app, int idx);
/// Adds one of an enemy's three prizes to the list: 0 the usual, 1 the rare, 2 the best.
void BtlEmyItemDropSet(GameLib& app, int idx, int tier, bool second = false);
/// Anything else that the party wins goes into the list and the bag at once.
void add_won_item(GameLib& app, int item);
/// The list tells of a star stone, which lies in the purse already.
void show_won_stone(GameLib& app);

/// Joins equal items of the list to stacks, as the result shows them. Weapons and armour stay
/// apart.
void DropItemPack(GameLib& app);

/// Puts everything into the bag. What finds no room is lost.
void take_drops(GameLib& app);

/// Puts a found weapon or armour into the bag, as good as whoever left it; its position, or -1 when
/// there is no room.
struct FoundPiece {
    int item;
    int level;  ///< of the enemy
    int tier;
    int finder;  ///< party slot, or -1
};
int add_found_piece(GameLib& app, const FoundPiece& piece);

}  // namespace seirinki
