#pragma once

namespace seirinki {
struct GameLib;

// Blocks that were pushed, things that were carried and floors that travel stay where they are when
// the game is saved and loaded. A new visit of the map returns them to their original places. Up to
// twenty are remembered.

void sp_chr_init(GameLib& app);
/// Sets up such an object when the map's characters are created: puts it where it was left, if that
/// is known. From then on its place is remembered.
void sp_chr_req(GameLib& app, int num);
bool sp_chr_recall(GameLib& app, int num);  ///< only puts it where it was left
void sp_chr_keep(GameLib& app, int num);    ///< only remembers where it is
/// Updates the remembered place of one object, or of all before the game is saved.
void sp_chr_hensu_set(GameLib& app, int num);
void sp_chr_save(GameLib& app);

}  // namespace seirinki
