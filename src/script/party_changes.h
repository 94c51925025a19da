#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// What stories do to the party.

void join_party(GameLib& app, CharacterNo character);
/// The others close up. Nobody leaves a party that would then lie on the ground: its first member
/// gets up.
void leave_party(GameLib& app, CharacterNo character);

/// Remembers who is in the party and where, and brings it back.
void keep_party(GameLib& app);
void restore_party(GameLib& app);

/// Full HP and EP, for one of the party or for everybody in it.
void heal_member(GameLib& app, CharacterNo character);
void heal_party(GameLib& app);

}  // namespace seirinki
