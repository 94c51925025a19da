#pragma once

namespace seirinki {
struct GameLib;

// Pushed blocks, carried objects and travelling floors keep their positions when the game is saved
// and loaded. On a new visit to the map, they are back at their original positions. Up to twenty
// positions are stored.

void sp_chr_init(GameLib& app);
/// Sets up an object whose position is stored. Call when the map's characters are created. Moves
/// the object to its stored position, if there is one. From then on, its position is stored.
void sp_chr_req(GameLib& app, int num);
bool sp_chr_recall(GameLib& app, int num);  ///< only moves the object to its stored position
void sp_chr_keep(GameLib& app, int num);    ///< only stores the object's position
/// Update the stored position of one object, or of all objects before the game is saved.
void sp_chr_hensu_set(GameLib& app, int num);
void sp_chr_save(GameLib& app);

}  // namespace seirinki
