#pragma once

namespace seirinki {
struct GameLib;

// What follows the last scene: the staff roll, the notice about what a cleared game offers, and the
// screen where the cleared game is saved.

/// Called when a script runs "@value 257 7". Skips the staff roll and shows the notice about what a
/// cleared game offers. A player who has cleared the game before goes straight to saving.
void begin_clear_notice(GameLib& app);

// The handlers of the phases after the last scene (see `core/phases.h`).
int staff_roll(GameLib& app);
/// Shows the staff roll again, chosen from the menu of a cleared game. Afterwards the game
/// continues where it was. The back key ends the roll early.
int staff_roll_again(GameLib& app);
bool is_seen_again(const GameLib& app);
int clear_notice_entry(GameLib& app);
int clear_notice(GameLib& app);
int open_clear_save(GameLib& app);
int clear_save(GameLib& app);

/// Whether the last scene has ended and the cleared game hasn't been saved yet.
bool cleared_unsaved(const GameLib& app);
/// Called whenever the player leaves the game. Saves a cleared game, a battle that was just won, or
/// what was done in an open menu or shop.
void keep_what_was_done(GameLib& app);

}  // namespace seirinki
