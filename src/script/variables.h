#pragma once

namespace seirinki {
struct GameLib;

// Scripts change the story's flags (`scr_flg`) and variables (`scr_hensu`) through two guarded
// setters: what scripts don't own stays as it is, and some elements are commands.

void scr_flg_set(GameLib& app, int idx, int data);
void scr_hensu_set(GameLib& app, int idx, int data);

/// A value within the limits of its variable, if it has any.
int hensu_min_max_chk(int variable, int value);

/// Draws a flag (`typ` 0) or a variable below `rmax`, but not `rnot`; -2 stands for what it holds.
void flg_hen_rnd_set(GameLib& app, int typ, int ridx, int rmax, int rnot);
/// Before variable 450 is asked for: draws it anew when a script has given a range.
void hen_calc_chk(GameLib& app, int idx);

/// Marks an event of the map as seen; some leave no mark.
bool flg_eve_sys_set_chk(int eve);
void flg_eve_sys_set(GameLib& app, int eve);

/// Looks for event characters again when the script next pauses.
void MapChrUpdateChkFlgON(GameLib& app);

}  // namespace seirinki
