#pragma once

#include <span>

#include "state/place.h"

namespace seirinki {
struct GameLib;

// A scene may lay a colour over the whole picture. It replaces the tint that the place itself has.

/// Opacity in percent at which a running fade ends, + 1; 0 while none runs. If the game is saved
/// during a fade, it has that opacity at once when it is loaded.
inline constexpr Place tint_fades_to = place::save_byte(6598);

/// Sets the scene's tint. `numbers` are mode, colour and opacity in percent; to fade, also the
/// opacity at the end and the frames until then. An opacity of -1 fades over from the colours that
/// are seen now. Mode 0 ends the tint, within as many frames as the second number says.
void set_scene_tint(GameLib& app, std::span<const int> numbers);
void draw_scene_tint(GameLib& app);
/// Completes a running fade at once, for a loaded game.
void settle_scene_tint(GameLib& app);
/// Returns how much of the place's own tint is visible, from 0 to 1.
float share_of_own_tint(const GameLib& app);

}  // namespace seirinki
