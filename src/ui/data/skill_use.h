#pragma once

#include <string>

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Healing skills, used from the menu. The caster is given as a character, the target as a party
// slot.

bool ChkHealSkill(int skill);
bool ChkAllRangeSkill(int skill);
/// Whether a character has enough EP or SP for a skill.
bool ChkHealSkillMP(GameLib& app, int skill, CharacterId character);

/// Returns the message for a character who has too little EP or, for a break skill, too little SP.
const char* insufficient_points_text(int skill);

/// Heals the target, or the whole party if the skill affects all members, and deducts the cost.
/// Returns an empty string on success. If nobody can be healed, does nothing and returns the
/// reason. Afterwards `menuChrHealFlg` contains the party slots that were healed.
std::string menuUseHealSkill(GameLib& app, int skill, CharacterId character, int target);

}  // namespace seirinki
