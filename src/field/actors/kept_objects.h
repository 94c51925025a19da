#pragma once

namespace seirinki {
struct GameLib;

// Blocks that were pushed, things that were carried and floors that travel stay where they are when
// the game is saved and loaded; a new visit of the map puts them back. Twenty are remembered.

void sp_chr_init(GameLib& app);
/// One comes to the map: to where it was left, if it is known. From then on it is remembered.
void sp_chr_req(GameLib& app, int num);
bool sp_chr_recall(GameLib& app, int num);  ///< only to where it was left
void sp_chr_keep(GameLib& app, int num);    ///< only remembers where it is
/// Notes where a remembered one is now, or all of them before a save.
void sp_chr_hensu_set(GameLib& app, int num);
void sp_chr_save(GameLib& app);

}  // namespace seirinki
