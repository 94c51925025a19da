#pragma once

namespace seirinki {
struct GameLib;

/// A weapon or armour that is being created as an enemy drop, a chest's content or a shop's stock.
struct NewGear {
    int item;
    int enemy_level;
    int rarity = 0;        ///< 0 normal, 1 rare, 2 rarest
    int finder_slot = -1;  ///< party slot whose equipment may raise the level, or -1
};

/// Picks a random level from 0 to 99 for a new weapon or armour. Low levels are more likely. Items
/// that are weak for this point in the story get higher levels, strong items lower ones.
int random_gear_level(GameLib& app, const NewGear& gear);

}  // namespace seirinki
