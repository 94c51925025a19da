#pragma once

namespace seirinki {
struct GameLib;
struct ChrSpr;

// Pictures of people and things that only stand there: they take no slot among the characters.

void char_map_spr_init(GameLib& app);
/// Adds a picture, up to 200. Some also block their cell.
void char_map_spr_req(GameLib& app, const ChrSpr& picture);
/// Removes all pictures.
void char_map_spr_finish(GameLib& app);
/// Draws the pictures below (0) or above (1) the upper layer of the map.
void char_map_spr_draw(GameLib& app, int layer);

}  // namespace seirinki
