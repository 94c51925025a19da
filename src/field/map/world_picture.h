#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kWorldCells = 280;  ///< across the world

/// Draws the picture of the world, `size` dots wide, with what is known of it: places that can be
/// reached at once, the party, its vehicles, and where the story leads. `alpha` is percent.
void menu_world_map_draw(GameLib& app, int x, int y, int size, int alpha);

}  // namespace seirinki
