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

/// Called when the player leaves the game. If the party has just won a battle and isn't back on the
/// field yet, gives it all rewards at once. True if the game may be saved with them; false when
/// nothing was won, or a scene waits for the end of the battle.
bool settle_won_battle(GameLib& app);

/// Removes what a battle has put into the scene, once the game has left the battle in whatever way,
/// for example for the title. Called once a frame.
void notice_left_battle(GameLib& app);

}  // namespace seirinki
