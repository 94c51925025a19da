#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kWorldSize = 280;  ///< width and height of the world

/// Draws the world map, `size` pixels wide. Markers show the places that the party can warp to, the
/// party, its vehicles, and the next goals of the story. `alpha` is in percent.
void menu_world_map_draw(GameLib& app, int x, int y, int size, int alpha);

}  // namespace seirinki
