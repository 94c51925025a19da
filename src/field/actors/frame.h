#pragma once

namespace seirinki {
struct GameLib;

// A frame of the field in three parts; core/field_frame.cpp puts scripts and the view between them.

/// Forgets what belongs to the last frame.
void run_scr_work_clr(GameLib& app);
/// The player decides.
void run_party(GameLib& app);
/// All others, and the player where a script moves it.
void run_characters(GameLib& app, bool locked);

/// Effects stay with those whom they follow.
void tefe_chase_ctrl(GameLib& app);
/// The player's way to a tapped place ends.
void forget_tap(GameLib& app);

}  // namespace seirinki
