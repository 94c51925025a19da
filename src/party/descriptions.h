#pragma once

#include <array>
#include <string>

#include "common/number_types.h"

// Short texts about items and skills for the panels of the menu screens.

namespace seirinki {
struct GameLib;

/// The lines of a text; unused lines are empty.
using Description = std::array<std::string, 3>;
using Flavour = std::array<std::string, 2>;

/// The description of an item or skill, and the flavour text of an item.
Description GetItemDescription(const GameLib& app, int item);
Flavour GetItemFlavorText(const GameLib& app, int item);
Description GetSkillDescription(const GameLib& app, int skill);
/// The flavour text of a skill. For compound and special skills, it starts with the kind of skill.
Description GetSkillFlaver(const GameLib& app, int skill);

/// Returns "価格：…", or an empty string for items without a price.
std::string GetItemPriceText(int item);
std::string GetItemUseCountText(const GameLib& app, int item);

/// Returns the text that says at which rank a skill is learned, or that the story unlocks it.
std::string GetSkillLevelTextChr(int skill);
/// Returns the text that says at which level of its tier a character learns a break skill.
std::string GetSPSkillLevelTextChr(int skill, CharacterId character);
/// Returns the text with the level that a character has reached in the tier of a break skill.
std::string GetSPSkillLevelText(const GameLib& app, int skill, CharacterId character);

/// Returns the text that says how to learn a skill. Lists show it for skills that aren't learned
/// yet.
std::string GetSkillLockText(int skill);

/// Returns the text that says how often a skill was used. Without `with_label` it is just the
/// number, such as "12回".
std::string GetSkillUseCountText(const GameLib& app, int skill, CharacterId character,
                                 bool with_label = true);

// Not called yet: the function below.

/// Returns the text with the rank at which a skill is learned, or the level for a break skill.
/// Without `with_label` it is just the number.
std::string GetSkillMasterLvText(int skill, bool with_label = true);

}  // namespace seirinki
