#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// A random attack of one element that a character has learned; -1 if there is none. `block` is the
/// element, with 17 skills each: 0 fire, 1 water, 2 wind, 3 earth, 4 light, 5 dark.
int random_learned_attack(GameLib& app, CharacterNo character, int block);
/// A random skill that a character has learned, out of `count` skills from `first` on; -1 if there
/// is none.
int GetRandomButuriSkillHatudouID(GameLib& app, CharacterNo character, int first, int count);
/// The character's own element, counted from 0, which some skills give to an enemy; -1 for no
/// character. If the character has two elements, one is drawn.
int GetBtlActChrZoku(GameLib& app, CharacterNo character);

}  // namespace seirinki
