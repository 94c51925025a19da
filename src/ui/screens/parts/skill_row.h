#pragma once

#include <array>
#include <iterator>
#include <string>

#include "common/number_types.h"
#include "ui/screens/parts/item_list_row.h"

namespace seirinki::XdGUI {

/// Captions of the tabs for energy skills, in the order of their lists.
inline constexpr std::array<const char*, 7> kSkillTabs{"火エナジ技",  "水エナジ技", "土エナジ技",
                                                       "風エナジ技",  "光エナジ技", "闇エナジ技",
                                                       "複合エナジ技"};

/// The number of the list with a character's own skills, the break skills. It follows the lists of
/// energy skills.
inline constexpr int kBreakSkillList = std::size(kSkillTabs);

/// Writes a skill into a row, with its values for a party member: the cost, the power, the waiting
/// time after using it, and a small grid of the cells that it reaches.
void fill_skill_row(GameLib& app, ItemListRow& row, int skill, PartySlot slot);

/// Returns the heading of the panel that describes a learned skill. After the name of an energy
/// skill, it contains the rank at which the skill is learned and how often it was used; after the
/// name of a break skill, the level that the character has reached in the skill's tier.
std::string skill_heading(const GameLib& app, int skill, CharacterId character);

}  // namespace seirinki::XdGUI
