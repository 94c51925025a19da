#pragma once

namespace seirinki {
struct GameLib;

// Blocks that were pushed stay where they are when the game is saved and loaded; a new visit of the
// map puts them back. Twenty are remembered.

void sp_chr_init(GameLib& app);
/// A block comes to the map: to where it was left, if it is known.
void sp_chr_req(GameLib& app, int num);
/// Notes where one is now, or all of them before a save.
void sp_chr_hensu_set(GameLib& app, int num);
void sp_chr_save(GameLib& app);

// Things that lie over a gap make a floor there.
void kotei_flo_req(GameLib& app, int num);
void kotei_flo_free(GameLib& app, int num);

}  // namespace seirinki
