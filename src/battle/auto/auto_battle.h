#pragma once

namespace seirinki {
struct GameLib;

/// Chooses and begins an action for a member, as its tactics say.
void auto_brain_set(GameLib& app, int idx);

/// Follows the player's switch of the automatic battle; true when it has changed.
bool BtlAutoChangeChk(GameLib& app);

/// Whoever acts defends itself in this turn.
void BtlActionDefense(GameLib& app);

}  // namespace seirinki
