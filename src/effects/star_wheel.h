#pragma once

namespace seirinki {
struct GameLib;

/// Draws the star wheel, which closes over the screen like an iris. `closed` runs from 0 to 1, when
/// all is black.
void draw_star_wheel(GameLib& app, float closed);

}  // namespace seirinki
