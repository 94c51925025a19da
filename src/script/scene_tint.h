#pragma once

#include <span>

#include "state/saved_value.h"

namespace seirinki {
struct GameLib;

// A scene can tint the whole picture with a colour. This replaces the tint of the current place.

/// The final opacity of a running fade in percent, plus 1; 0 if no fade is running. If the game is
/// saved during a fade, the tint has its final opacity as soon as the save is loaded.
inline constexpr SavedValue tint_fade_target = saved::save_byte(6598);

/// Sets the scene's tint. `parameters` are the mode, the colour and the opacity in percent; for a
/// fade, also the final opacity and the number of frames. An opacity of -1 starts the fade from the
/// colours that are currently visible. Mode 0 removes the tint, over the number of frames given by
/// the second number.
void set_scene_tint(GameLib& app, std::span<const int> parameters);
void draw_scene_tint(GameLib& app);
/// Completes a running fade at once. Call after loading a save.
void finish_scene_tint_fade(GameLib& app);
/// Returns how much of the place's own tint is visible, from 0 to 1.
float map_tint_fraction(const GameLib& app);

}  // namespace seirinki
