#pragma once

namespace seirinki {
struct GameLib;

// HP bars in the scene, for battlers whose HP aren't shown in a panel: enemies and called
// companions.

/// Whether an enemy's bar is shown: while the party chooses, and when the enemy has just been hit.
bool IsEmyStatusDraw(const GameLib& app, int idx);
/// Returns the width of an enemy's bar. Large enemies have longer ones.
int EmyHpBarWidthGet(const GameLib& app, int idx);

/// Returns the top edge (y) of the plate with an enemy's bar. Damage numbers are drawn above it.
int plate_top(const GameLib& app, int idx);

void BtlScreenStatusDraw(GameLib& app);

}  // namespace seirinki
