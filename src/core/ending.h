#pragma once

namespace seirinki {
struct GameLib;

// What follows the last scene: the staff roll, the notice about what a cleared game offers, and the
// screen where the cleared game is saved.

/// Shows the notice about what a cleared game offers. A player who has cleared the game before goes
/// straight to saving. Called after the staff roll, or instead of it when a script runs "@value 257
/// 7".
void continue_after_roll(GameLib& app);

// The handlers of the phases after the last scene (see `core/phases.h`).
int run_staff_roll(GameLib& app);
/// Shows the staff roll again, chosen from the menu of a cleared game. Afterwards the game
/// continues where it was. The back key ends the roll early.
int replay_staff_roll(GameLib& app);
bool is_staff_roll_replay(const GameLib& app);
int enter_clear_notice(GameLib& app);
int run_clear_notice(GameLib& app);
int open_clear_save_screen(GameLib& app);
int save_and_return_to_title(GameLib& app);

/// Whether the last scene has ended and the cleared game hasn't been saved yet.
bool has_unsaved_clear(const GameLib& app);
/// Called whenever the player leaves the game. Saves a cleared game, a battle that was just won, or
/// what was done in an open menu or shop.
void save_on_exit(GameLib& app);

}  // namespace seirinki
