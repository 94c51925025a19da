#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Party members who wear the formation scarf learn formations of their own by winning battles.

/// Counts a won battle for every member who wears the scarf.
void SetJinkeiExp(GameLib& app);
/// Called after an escape. A character that was just about to learn its first formation loses one
/// counted victory, and has to win again for it.
void BtlEscapeJinkeiExpReset(GameLib& app);
/// Teaches a character the formations that it has earned by now, and adds them to
/// `get_jinkei_list`.
void jinkei_master_chk(GameLib& app, CharacterNo character);

}  // namespace seirinki
