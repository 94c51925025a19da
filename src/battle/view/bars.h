#pragma once

namespace seirinki {
struct GameLib;

// Bars over those whose points no panel shows: enemies, and companions that were called.

/// Whether an enemy's bar is shown: while the party chooses, and when it was just hit.
bool IsEmyStatusDraw(const GameLib& app, int idx);
/// How wide it is; large enemies have longer ones.
int EmyHpBarWidthGet(const GameLib& app, int idx);

/// Where an enemy's bar begins: numbers stand above it.
int bar_top(const GameLib& app, int idx);

void BtlScreenStatusDraw(GameLib& app);

}  // namespace seirinki
