#pragma once

namespace seirinki {
struct GameLib;

// Scripts change the story's flags (`scr_flg`) and variables (`scr_hensu`) through two guarded
// setters. They ignore writes to elements that scripts may not change (script/writable.h), and for
// some elements a write is a command.

void scr_flg_set(GameLib& app, int idx, int data);
void scr_hensu_set(GameLib& app, int idx, int data);

/// Returns `value`, clamped to the limits of the variable if it has any.
int hensu_min_max_chk(int variable, int value);

/// Sets a flag (`typ` 0) or a variable to a random number from 0 to `rmax` - 1, but not to `rnot`.
/// -2 for `rnot` excludes the current value.
void flg_hen_rnd_set(GameLib& app, int typ, int ridx, int rmax, int rnot);
/// Call it before a condition reads variable `idx`. Variable 450 then gets a new random number, if
/// a script has set a range for it.
void hen_calc_chk(GameLib& app, int idx);

/// Whether an event of the map leaves a mark once it was seen. `flg_eve_sys_set` sets that mark.
bool flg_eve_sys_set_chk(int eve);
void flg_eve_sys_set(GameLib& app, int eve);

/// Call it when a condition of the map's characters may have changed: they are chosen anew when the
/// script next pauses.
void MapChrUpdateChkFlgON(GameLib& app);

}  // namespace seirinki
