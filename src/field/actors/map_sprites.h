#pragma once

namespace seirinki {
struct GameLib;
struct ChrSpr;

// Pictures of people and objects that never move or act. They don't take a character slot.

void char_map_spr_init(GameLib& app);
/// Adds a picture. There can be up to 200. Some of them also block their cell.
void char_map_spr_req(GameLib& app, const ChrSpr& picture);
/// Removes all pictures.
void char_map_spr_finish(GameLib& app);
/// Draws the pictures below or above the map's upper layer.
enum MapPictureLayer : int { kBelowUpperLayer, kAboveUpperLayer };
void char_map_spr_draw(GameLib& app, MapPictureLayer layer);

}  // namespace seirinki
