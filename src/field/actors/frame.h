#pragma once

namespace seirinki {
struct GameLib;

// Parts of a field frame. core/field_frame.cpp calls them. Between them, it runs scripts and moves
// the view.

/// Clears values that were only valid in the last frame.
void run_scr_work_clr(GameLib& app);
/// Runs the player: input, steps and conversations.
void update_party(GameLib& app);
/// Runs all other characters, and the player while a script moves it.
void update_characters(GameLib& app, bool locked);

/// Moves effects along with the characters to which they are attached.
void tefe_chase_ctrl(GameLib& app);
/// Ends the player's walk to a tapped place.
void cancel_tap_walk(GameLib& app);

}  // namespace seirinki
