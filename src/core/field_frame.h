#pragma once

namespace seirinki {
struct GameLib;

// A frame of the field.

/// What happens: everybody walks and acts, scripts go on.
void run_scr(GameLib& app);
/// What is seen of it.
void paint_scr(GameLib& app);
/// Leaves the field when a warp or a script has asked for it; the phase says where to.
void game_end_chk(GameLib& app);

/// The colour between two maps: white when a script has asked for it.
void fill_between_maps(GameLib& app);

}  // namespace seirinki
