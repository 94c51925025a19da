#pragma once

namespace seirinki {
struct GameLib;

// After the last scene: the staff roll, what a cleared game offers, and the screen where it is
// saved.

/// What scripts ask for with "@value 257 7": no roll, only the notice, or for who knows it the
/// save.
void begin_clear_notice(GameLib& app);

// The phases.
int staff_roll(GameLib& app);
/// From the menu of a cleared game, which goes on where it was; the back key ends it sooner.
int staff_roll_again(GameLib& app);
bool is_seen_again(const GameLib& app);
int clear_notice_entry(GameLib& app);
int clear_notice(GameLib& app);
int open_clear_save(GameLib& app);
int clear_save(GameLib& app);

/// From the last scene's end until the cleared game is saved.
bool cleared_unsaved(const GameLib& app);
/// Whoever leaves the game, by whichever way, keeps what was done in a menu, and a cleared game.
void keep_what_was_done(GameLib& app);

}  // namespace seirinki
