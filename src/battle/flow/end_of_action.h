#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// A frame after an action: the fallen fade, some rise again, the battle may be won or lost, and
/// the next turn begins. `btlPhaEndChk` is the step.
void BtlPhaEnd(GameLib& app);

/// The party's HP and EP in the saved game become those of the battle.
void BtlChrHpHensuuKousin(GameLib& app);

/// What a battler was told to do, for everything that follows from it.
void BtlChrCommandKeep(GameLib& app, int idx, int command, int data, AreaNo area);
void BtlChrCommandKeepReset(GameLib& app);

}  // namespace seirinki
