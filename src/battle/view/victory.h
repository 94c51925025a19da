#pragma once

namespace seirinki {
struct GameLib;

/// Shows a hit in extreme slow motion if it decides a story fight. Call when a hit defeats an
/// enemy.
void show_final_hit(GameLib& app, int enemy_index);
/// Makes a party member cheer and move to the middle, where the whole party gathers. A fallen
/// member is helped up.
void celebrate_victory(GameLib& app, int battler);
/// Whether the battle is won: the party is cheering, or the result is being shown.
bool is_victory(const GameLib& app);

}  // namespace seirinki
