#pragma once

namespace seirinki {
struct GameLib;

// Clouds that drift over towns and the world.

void map_top_obj_init(GameLib& app);
/// Whether this part of the map has a sky.
void map_top_obj_chk(GameLib& app);
void map_top_obj_draw(GameLib& app);
/// Keeps them in their place on the screen when the player goes over the map's edge.
void map_top_obj_ofs_add(GameLib& app, int dx, int dy);

}  // namespace seirinki
