#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Runs one frame of the phase after an action: fallen enemies fade out, some battlers are revived,
/// the battle may be won or lost, and the next turn begins. `btlPhaEndChk` is the current step.
void BtlPhaEnd(GameLib& app);

/// Copies the party's HP and EP from the battle to the save data.
void BtlChrHpHensuuKousin(GameLib& app);

/// Stores the command that a battler was given, for rules that depend on it later in its turn.
void BtlChrCommandKeep(GameLib& app, int idx, int command, int choice, BattleArea area);
void BtlChrCommandKeepReset(GameLib& app);

}  // namespace seirinki
