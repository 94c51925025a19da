#pragma once

#include <array>
#include <string>

#include "common/numbers.h"
#include "ui/screens/parts/goods_row.h"

namespace seirinki::XdGUI {

/// Captions of the tabs for energy skills, in the order of their lists.
inline constexpr std::array<const char*, 7> kSkillTabs{"火エナジ技",  "水エナジ技", "土エナジ技",
                                                       "風エナジ技",  "光エナジ技", "闇エナジ技",
                                                       "複合エナジ技"};

/// A skill in the hands of the member at a place of the party: what it costs, how strong it is, how
/// long one waits afterwards, and a plan of what it reaches.
void write_skill(GameLib& app, GoodsRow& row, int skill, SlotNo slot);

/// Heading of the panel that describes a learned skill: the rank or level that it has come with,
/// and how often it was used.
std::string skill_heading(const GameLib& app, int skill, CharacterNo character);

}  // namespace seirinki::XdGUI
