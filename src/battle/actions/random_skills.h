#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Returns a random attack skill of one element that a character has learned, or -1 if there is
/// none. `element` selects the element, which has 17 skills: 0 = fire, 1 = water, 2 = wind, 3 =
/// earth, 4 = light, 5 = dark.
int random_learned_attack(GameLib& app, CharacterId character, int element);
/// Returns a random learned skill of a character from the `count` skills starting at `first`, or -1
/// if none of them is learned.
int GetRandomButuriSkillHatudouID(GameLib& app, CharacterId character, int first, int count);
/// Returns the character's own element (0-based), or -1 if there is no character. Picks one at
/// random if the character has two elements. Some skills change the element of an enemy to this
/// one.
int GetBtlActChrZoku(GameLib& app, CharacterId character);

}  // namespace seirinki
