#pragma once

#include <array>
#include <string>

#include "common/numbers.h"

// Short texts about items and skills, as the panels of the screens show them.

namespace seirinki {
struct GameLib;

/// Lines that a text doesn't need are empty.
using Description = std::array<std::string, 3>;
using Flavour = std::array<std::string, 2>;

/// What an item or a skill does; and as flavour, what people say about an item.
Description GetItemDescription(const GameLib& app, int item);
Flavour GetItemFlavorText(const GameLib& app, int item);
Description GetSkillDescription(const GameLib& app, int skill);
/// What people say about a skill. For compound and special skills, the kind of the skill comes
/// first.
Description GetSkillFlaver(const GameLib& app, int skill);

/// "価格：…", or an empty text for items that have no price.
std::string GetItemPriceText(int item);
std::string GetItemUseCountText(const GameLib& app, int item);

/// The rank at which a skill is learned, as skill panels show it. Some skills come with the story
/// instead.
std::string GetSkillLevelTextChr(int skill);
/// The level at which a character learns one of its own break skills.
std::string GetSPSkillLevelTextChr(int skill, CharacterNo character);
/// The level that the character has reached in the tier of one of these skills.
std::string GetSPSkillLevelText(const GameLib& app, int skill, CharacterNo character);

/// How a skill is learned, for lists that show skills before they are learned.
std::string GetSkillLockText(int skill);

/// How often a skill was used; without the label just "12回".
std::string GetSkillUseCountText(const GameLib& app, int skill, CharacterNo character,
                                 bool label = true);

// Nobody calls these yet; each says what it is for.

/// The rank, or the level of a break skill, at which a skill is learned; without the label just the
/// number.
std::string GetSkillMasterLvText(int skill, bool label = true);

}  // namespace seirinki
