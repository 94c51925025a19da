#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Changes that scenes make to the party.

void join_party(GameLib& app, CharacterId character);
/// Removes a character from the party; the members behind move up. If none of the remaining members
/// has any HP, the first one gets 1 HP.
void leave_party(GameLib& app, CharacterId character);

/// Stores the members of the party and their positions. `restore_party` restores them.
void store_party(GameLib& app);
void restore_party(GameLib& app);

/// Restore all HP and EP of one character, or of the whole party.
void heal_member(GameLib& app, CharacterId character);
void heal_party(GameLib& app);

}  // namespace seirinki
