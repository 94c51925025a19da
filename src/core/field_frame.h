#pragma once

namespace seirinki {
struct GameLib;

// A frame of the field.

/// Moves the field on by a frame: characters walk and act, scripts go on.
void run_scr(GameLib& app);
/// Draws the field.
void paint_scr(GameLib& app);
/// Leaves the field if a warp or a script has asked for it: sets the phase that comes next.
void game_end_chk(GameLib& app);

/// Fills the screen between two maps: with white if a script has asked for it, else with black.
void fill_between_maps(GameLib& app);

}  // namespace seirinki
