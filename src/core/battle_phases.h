#pragma once

namespace seirinki {
struct GameLib;

// The main phases of a battle, in the order in which they run.

int battle_start(GameLib& app);
int battle_again(GameLib& app);
int battle_scene(GameLib& app);
int battle_data(GameLib& app);
int party_models(GameLib& app);
int party_battlers(GameLib& app);
int enemies(GameLib& app);
int first_turn(GameLib& app);
int battle(GameLib& app);
int game_over_set_up(GameLib& app);
int game_over(GameLib& app);
int battle_end(GameLib& app);
int battle_left(GameLib& app);
int field_again(GameLib& app);

/// Called when the player leaves the game. If the party has just won a battle but hasn't returned
/// to the field yet, gives it all rewards immediately. Returns true if the game may be saved with
/// them. Returns false if no battle was won, or if a scene is waiting for the end of the battle.
bool settle_won_battle(GameLib& app);

/// Removes the battle's models and images once the game has left the battle for any reason, for
/// example to return to the title. Call once per frame.
void notice_left_battle(GameLib& app);

}  // namespace seirinki
