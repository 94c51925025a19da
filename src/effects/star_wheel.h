#pragma once

namespace seirinki {
struct GameLib;

/// Draws the star wheel, which closes over the screen like an iris. `closed_fraction` goes from 0
/// (open) to 1 (everything is black).
void draw_star_wheel(GameLib& app, float closed_fraction);

}  // namespace seirinki
