#pragma once

#include <span>

#include "state/place.h"

namespace seirinki {
struct GameLib;

// A colour over everything while a scene wants it, in place of the place's own.

/// Where a running fade ends, counted from 1; 0 while none runs. A game that is saved amid it has
/// its end at once when it is loaded.
inline constexpr Place tint_fades_to = place::save_byte(6598);

/// mode, colour, percent and, to fade, percent at the end and frames. With a percent of -1 it grows
/// out of the colours that are seen now. Mode 0 ends it, in as many frames as its second number
/// says.
void set_scene_tint(GameLib& app, std::span<const int> numbers);
void draw_scene_tint(GameLib& app);
/// Ends a running fade, as a loaded game does.
void settle_scene_tint(GameLib& app);
/// How much is seen of the place's own colour, from 0 to 1.
float share_of_own_tint(const GameLib& app);

}  // namespace seirinki
