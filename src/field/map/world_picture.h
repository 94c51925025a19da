#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kWorldCells = 280;  ///< width and height of the world

/// Draws the map of the world, `size` dots wide, with marks for the places to which the party can
/// warp, the party itself, its vehicles, and the next goals of the story. `alpha` is percent.
void menu_world_map_draw(GameLib& app, int x, int y, int size, int alpha);

}  // namespace seirinki
