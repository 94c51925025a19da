#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Party members who wear the formation scarf learn formations of their own by winning battles.

/// Counts a won battle for every member who wears the scarf.
void SetJinkeiExp(GameLib& app);
/// Takes one counted victory from each character who was about to learn a first formation, so that
/// the character has to win again for it. Call after an escape.
void BtlEscapeJinkeiExpReset(GameLib& app);
/// Teaches a character the formations earned so far, and adds them to `get_jinkei_list`.
void jinkei_master_chk(GameLib& app, CharacterId character);

}  // namespace seirinki
