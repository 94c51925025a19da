#pragma once

namespace seirinki {
struct GameLib;

// HP bars in the scene, for battlers whose HP no panel shows: enemies, and companions that were
// called.

/// Whether an enemy's bar is shown: while the party chooses, and when the enemy was just hit.
bool IsEmyStatusDraw(const GameLib& app, int idx);
/// The width of an enemy's bar; large enemies have longer ones.
int EmyHpBarWidthGet(const GameLib& app, int idx);

/// The upper edge (y) of the plate with an enemy's bar. Damage numbers stand above it.
int bar_top(const GameLib& app, int idx);

void BtlScreenStatusDraw(GameLib& app);

}  // namespace seirinki
