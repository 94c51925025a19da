#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// An attack that a character has learned, drawn from one of the blocks of 17 element skills; -1
/// when there is none. The blocks are fire, water, wind, earth, light and dark.
int random_learned_attack(GameLib& app, CharacterNo character, int block);
/// Any learned skill out of so many.
int GetRandomButuriSkillHatudouID(GameLib& app, CharacterNo character, int first, int count);
/// The element that a character's attacks give an enemy, from 0, or -1.
int GetBtlActChrZoku(GameLib& app, CharacterNo character);

}  // namespace seirinki
