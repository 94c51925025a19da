#pragma once

namespace seirinki {
struct GameLib;

/// Advances the field by one frame: moves the characters and runs the scripts.
void run_scr(GameLib& app);
/// Draws the field.
void paint_scr(GameLib& app);
/// Leaves the field if a warp or a script has requested it: sets the next phase.
void game_end_chk(GameLib& app);

/// Fills the screen between two maps: with white if a script has requested it, otherwise with
/// black.
void fill_between_maps(GameLib& app);

}  // namespace seirinki
