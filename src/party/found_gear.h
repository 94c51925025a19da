#pragma once

namespace seirinki {
struct GameLib;

/// Where a new weapon or armour comes from: an enemy's prize, a chest, a shop.
struct Find {
    int item;
    int enemy_level;
    int rarity = 0;   ///< 0 normal, 1 rare, 2 rarest
    int finder = -1;  ///< party slot whose gear may help, or -1
};

/// The level that a find comes with, from 0 to 99: low ones are likelier. It makes up for what the
/// item lacks at this time of the story.
int found_level(GameLib& app, const Find& find);

}  // namespace seirinki
