#pragma once

namespace seirinki {
struct GameLib;

/// Chooses and starts an action for a member, according to its tactics.
void auto_brain_set(GameLib& app, int idx);

/// Turns automatic battle on or off if the player has toggled it. Returns whether it changed.
bool BtlAutoChangeChk(GameLib& app);

/// Makes the acting battler defend itself in this turn.
void BtlActionDefense(GameLib& app);

}  // namespace seirinki
