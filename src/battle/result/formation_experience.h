#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Members who wear the scarf of the formations learn one of their own by won battles.

/// Counts a won battle.
void SetJinkeiExp(GameLib& app);
/// The last step must be won: an escape takes it back.
void BtlEscapeJinkeiExpReset(GameLib& app);
/// Formations that a character has earned by now; they go to `get_jinkei_list`.
void jinkei_master_chk(GameLib& app, CharacterNo character);

}  // namespace seirinki
