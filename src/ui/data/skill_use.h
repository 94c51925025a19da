#pragma once

#include <string>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Healing skills, used from the menu. The caster is given as a character, the target as a party
// slot.

bool ChkHealSkill(int skill);
bool ChkAllRangeSkill(int skill);
/// Whether a character has enough EP or SP for a skill.
bool ChkHealSkillMP(GameLib& app, int skill, CharacterNo character);

/// Returns the message for a character who has too little EP or, for a break skill, too little SP.
const char* why_not_paid(int skill);

/// Heals the target, or the whole party if the skill reaches all, and takes the cost. If nobody can
/// be healed, nothing happens and the returned text says why; otherwise it is empty.
/// `menuChrHealFlg` tells which party slots were healed.
std::string menuUseHealSkill(GameLib& app, int skill, CharacterNo character, int target);

}  // namespace seirinki
