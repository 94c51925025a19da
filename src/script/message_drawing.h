#pragma once

namespace seirinki {
struct GameLib;

/// Draws everything above the map: tint, portraits, messages, transitions and banners.
void cock_disp(GameLib& app);
/// Stops drawing the page. Its portraits stay visible if `keep_portraits` is set.
void cptDraw_clr(GameLib& app, bool keep_portraits);

/// Whether the current transition is a flash or moving bars, behind which the message window isn't
/// drawn.
bool does_transition_hide_window(const GameLib& app);

/// Returns the row of `chr_name_col` with the colour of a speaker's name.
int chk_name_col_idx(int name, bool by_group);

}  // namespace seirinki
