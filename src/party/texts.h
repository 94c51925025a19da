#pragma once

#include <string>

#include "data/texts/items.h"

// Small texts about things and skills, as the panels of the screens show them.

namespace seirinki {
struct GameLib;

inline Lines<3> GetItemDescription(int item) { return ISTR::item_setumei_tbl[item]; }
inline Lines<2> GetItemFlavorText(int item) { return ISTR::item_flavor_tbl[item]; }

/// "価格：…", or nothing for what has no price.
std::string GetItemPriceText(int item);
std::string GetItemUseCountText(const GameLib& app, int item);

/// The rank at which a skill is learned.
std::string GetSkillLevelTextChr(int skill);
/// The same for a character's own break skills, and how far the character is.
std::string GetSPSkillLevelTextChr(int skill, int character);
std::string GetSPSkillLevelText(const GameLib& app, int skill, int character);

/// How often a skill was used; without the label just "12回".
std::string GetSkillUseCountText(const GameLib& app, int skill, int character, bool label = true);

}  // namespace seirinki
