#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Formations while a battle goes on. How they are learned and arranged is in party/formations.h.

/// Sends the party to the places of a formation, as a preview; the one in force stays.
void BtlJinkeiChange(GameLib& app, int formation);

/// Works out anew what the formation in force adds to a battler's values, or to the whole party's
/// with -1.
void JinkeiParaChangeSet(GameLib& app, int battler);

/// The battler's picture in the order of turns, by the engine's patterns.
int BtlActQueEmyIconGet(const GameLib& app, int battler);

}  // namespace seirinki
