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

/// Whoever leaves the game between a victory on the way and the field has won all the same:
/// everything is paid at once. False when nothing was won, or a scene waits for it.
bool settle_won_battle(GameLib& app);

/// Whatever led out of a battle, such as the way to the title: what it has put into the scene goes.
/// Once a frame.
void notice_left_battle(GameLib& app);

}  // namespace seirinki
