#pragma once

#include <string>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Healing skills, used from the menu. Who casts is a character, who is healed a party slot.

bool ChkHealSkill(int skill);
bool ChkAllRangeSkill(int skill);
/// Whether a character can pay for it.
bool ChkHealSkillMP(GameLib& app, int skill, CharacterNo character);

/// What to say when not: some skills take EP, others bars of the gauge.
const char* why_not_paid(int skill);

/// Heals somebody, or everybody, and takes the price. When nobody can be healed nothing happens and
/// the result says why. `menuChrHealFlg` tells which party slots were healed.
std::string menuUseHealSkill(GameLib& app, int skill, CharacterNo character, int target);

}  // namespace seirinki
