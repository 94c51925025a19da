#pragma once

namespace seirinki {
struct GameLib;

/// Chooses and begins an action for a member, as its tactics say.
void auto_brain_set(GameLib& app, int idx);

/// Turns automatic battle on or off if the player has switched it; true when that changed it.
bool BtlAutoChangeChk(GameLib& app);

/// Makes the acting battler defend itself in this turn.
void BtlActionDefense(GameLib& app);

}  // namespace seirinki
