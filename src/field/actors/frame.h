#pragma once

namespace seirinki {
struct GameLib;

// A frame of the field in three parts; core/field_frame.cpp puts scripts and the view between them.

/// Clears what was only valid in the last frame.
void run_scr_work_clr(GameLib& app);
/// Runs the player: input, steps and talks.
void run_party(GameLib& app);
/// Runs all other characters, and the player while a script moves it.
void run_characters(GameLib& app, bool locked);

/// Moves effects along with the characters that they follow.
void tefe_chase_ctrl(GameLib& app);
/// Ends the player's way to a tapped place.
void forget_tap(GameLib& app);

}  // namespace seirinki
