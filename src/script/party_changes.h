#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Changes that scenes make to the party.

void join_party(GameLib& app, CharacterNo character);
/// Takes a character out of the party; those behind move up. If nobody who stays has any HP, the
/// first member gets 1 HP.
void leave_party(GameLib& app, CharacterNo character);

/// Stores who is in the party and where they stand; `restore_party` brings that back.
void keep_party(GameLib& app);
void restore_party(GameLib& app);

/// Restores all HP and EP of one character, or of everybody in the party.
void heal_member(GameLib& app, CharacterNo character);
void heal_party(GameLib& app);

}  // namespace seirinki
