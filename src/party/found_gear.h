#pragma once

namespace seirinki {
struct GameLib;

/// A new weapon or armour and where it comes from: an enemy's prize, a chest, a shop.
struct Find {
    int item;
    int enemy_level;
    int rarity = 0;   ///< 0 normal, 1 rare, 2 rarest
    int finder = -1;  ///< party slot of the finder, whose gear may raise the level; or -1
};

/// Draws the level of a new weapon or armour, from 0 to 99; low levels are likelier. An item that
/// is weak for this time of the story gets a higher level in return, a strong one a lower level.
int found_level(GameLib& app, const Find& find);

}  // namespace seirinki
