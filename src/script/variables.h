#pragma once

namespace seirinki {
struct GameLib;

// Scripts change the story's flags (`scr_flg`) and variables (`scr_hensu`) through two guarded
// setters. The setters ignore writes to elements that scripts may not change (script/writable.h).
// For some elements, a write runs a command instead.

void scr_flg_set(GameLib& app, int idx, int data);
void scr_hensu_set(GameLib& app, int idx, int data);

/// Returns `value`, clamped to the limits of the variable if it has any.
int hensu_min_max_chk(int variable, int value);

/// Sets a flag (`typ` 0) or a variable to a random number from 0 to `rmax` - 1, except `rnot`. If
/// `rnot` is -2, the current value is excluded.
void flg_hen_rnd_set(GameLib& app, int typ, int ridx, int rmax, int rnot);
/// Gives variable 450 a new random number if a script has set a range for it. Call before a
/// condition reads variable `idx`.
void hen_calc_chk(GameLib& app, int idx);

/// Whether the game stores a mark when the player has seen this event of the map. `flg_eve_sys_set`
/// sets that mark.
bool flg_eve_sys_set_chk(int eve);
void flg_eve_sys_set(GameLib& app, int eve);

/// Requests that the map's characters are chosen again when the script next pauses. Call when one
/// of their conditions may have changed.
void MapChrUpdateChkFlgON(GameLib& app);

}  // namespace seirinki
