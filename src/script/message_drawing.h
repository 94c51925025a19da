#pragma once

namespace seirinki {
struct GameLib;

/// Draws all that lies over the map: tint, portraits, messages, transitions, banners.
void cock_disp(GameLib& app);
/// The page is no longer drawn; its portraits may stay.
void cptDraw_clr(GameLib& app, bool keep_portraits);

/// The row of `chr_name_col` for a speaker's name.
int chk_name_col_idx(int name, bool by_group);

}  // namespace seirinki
