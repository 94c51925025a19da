#pragma once

namespace seirinki {
struct GameLib;

// The main phases of a battle, in the order in which they run.

int start_battle(GameLib& app);
int prepare_battle(GameLib& app);
int load_battlefield(GameLib& app);
int init_battle_data(GameLib& app);
int init_party_models(GameLib& app);
int create_party_battlers(GameLib& app);
int create_enemies(GameLib& app);
int prepare_first_turn(GameLib& app);
int run_battle(GameLib& app);
int open_game_over(GameLib& app);
int run_game_over(GameLib& app);
int start_battle_end(GameLib& app);
int run_battle_end(GameLib& app);
int resume_field(GameLib& app);

/// Called when the player leaves the game. If the party has just won a battle but hasn't returned
/// to the field yet, gives it all rewards immediately. Returns true if the game may be saved with
/// them. Returns false if no battle was won, or if a scene is waiting for the end of the battle.
bool finish_won_battle(GameLib& app);

/// Removes the battle's models and images once the game has left the battle for any reason, for
/// example to return to the title. Call once per frame.
void clean_up_abandoned_battle(GameLib& app);

}  // namespace seirinki
