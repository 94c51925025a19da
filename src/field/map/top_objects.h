#pragma once

namespace seirinki {
struct GameLib;

// Clouds that drift over towns and the world, and banks of fog.

void map_top_obj_init(GameLib& app);
/// Notes whether clouds or fog pass over this part of the map. Also applies the map's look (see
/// effects/map_look.h).
void map_top_obj_chk(GameLib& app);
void map_top_obj_draw(GameLib& app);
/// Moves the clouds along when the player crosses the edge of a map that wraps around, so that they
/// keep their place on the screen.
void map_top_obj_ofs_add(GameLib& app, int dx, int dy);

}  // namespace seirinki
