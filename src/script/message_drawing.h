#pragma once

namespace seirinki {
struct GameLib;

/// Draws all that lies over the map: tint, portraits, messages, transitions, banners.
void cock_disp(GameLib& app);
/// Stops drawing the page; with `keep_portraits` its portraits stay.
void cptDraw_clr(GameLib& app, bool keep_portraits);

/// Returns the row of `chr_name_col` with the colour of a speaker's name.
int chk_name_col_idx(int name, bool by_group);

}  // namespace seirinki
