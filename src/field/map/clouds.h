#pragma once

namespace seirinki {
struct GameLib;

// Clouds that drift over towns and the world, and banks of fog.

void map_top_obj_init(GameLib& app);
/// Determines whether this part of the map has clouds or fog, and applies the map's look (see
/// effects/bloom.h).
void map_top_obj_chk(GameLib& app);
void map_top_obj_draw(GameLib& app);
/// Moves the clouds with the player when the player crosses the edge of a map that wraps around, so
/// that the clouds don't jump on the screen.
void map_top_obj_ofs_add(GameLib& app, int dx, int dy);

}  // namespace seirinki
