#pragma once

namespace seirinki {
struct GameLib;

// Phases from the first frame to the title.

/// Ends the running game and restarts from the first phase, to read the newer records that another
/// computer has stored in the shared folder.
void restart_game(GameLib& app);

/// Switches the party's movement from the on-screen pad to clicks if the player opens the title
/// menu with a mouse or a key, because many touchscreens are never touched. Call when the title
/// menu opens; only the first call has an effect.
void set_initial_move_mode(GameLib& app);

int boot(GameLib& app);       ///< reads or creates the system record
int show_logo(GameLib& app);  ///< shows the developers' notice for two seconds
int run_white_hold(
    GameLib& app);  ///< white screen for `logo_cnt` frames; this phase is never started
int init_version_texts(GameLib& app);  ///< prepares the version texts
int start_black_hold(
    GameLib& app);  ///< 17 black frames, then the title; this phase is never started
int run_black_hold(GameLib& app);

}  // namespace seirinki
