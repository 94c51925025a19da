#pragma once

namespace seirinki {
struct GameLib;

// Bars over those whose points no panel shows: enemies, and companions that were called.

/// Whether an enemy's bar is shown: while the party chooses, and when it was just hit.
bool IsEmyStatusDraw(const GameLib& app, int idx);
/// How wide it is; large enemies have longer ones.
int EmyHpBarWidthGet(const GameLib& app, int idx);

/// Where an enemy's bar begins, over its head or below its feet.
struct BarPlace {
    int x, y;
    bool below;
};
BarPlace bar_place(const GameLib& app, int idx);

void BtlScreenStatusDraw(GameLib& app);

}  // namespace seirinki
