#pragma once

#include <array>
#include <string>

#include "common/numbers.h"

// Small texts about things and skills, as the panels of the screens show them.

namespace seirinki {
struct GameLib;

/// Lines that a text doesn't need are empty.
using Description = std::array<std::string, 3>;
using Flavour = std::array<std::string, 2>;

/// What a thing or a skill does, and what people say of a thing.
Description GetItemDescription(const GameLib& app, int item);
Flavour GetItemFlavorText(const GameLib& app, int item);
Description GetSkillDescription(const GameLib& app, int skill);
/// What people say of it, after the kind of a compound or special skill.
Description GetSkillFlaver(const GameLib& app, int skill);

/// "価格：…", or nothing for what has no price.
std::string GetItemPriceText(int item);
std::string GetItemUseCountText(const GameLib& app, int item);

/// The same as skill panels show it: some skills come with the story.
std::string GetSkillLevelTextChr(int skill);
/// The same for a character's own break skills, and how far the character is.
std::string GetSPSkillLevelTextChr(int skill, CharacterNo character);
std::string GetSPSkillLevelText(const GameLib& app, int skill, CharacterNo character);

/// How a skill is learned, for lists that show it before.
std::string GetSkillLockText(int skill);

/// How often a skill was used; without the label just "12回".
std::string GetSkillUseCountText(const GameLib& app, int skill, CharacterNo character,
                                 bool label = true);

// Nobody calls these yet; each says what it is for.

/// The rank, or the level of a break skill, at which a skill is learned; without the label just the
/// number.
std::string GetSkillMasterLvText(int skill, bool label = true);

}  // namespace seirinki
