#pragma once

#include <string>

#include "party/lists.h"

namespace seirinki::XdGUI {

// What a battle, a quest, missions or a pastime have just brought, as one reads it.

/// What reads the same is one entry.
HaveItems found_entries(const GameLib& app);
/// Weapons and armour with their level; for what found no place in the bag, why it isn't there.
std::string found_name(const GameLib& app, const HaveItem& item);
/// How many there are, unless the name says so: "星晶石１個".
std::string found_count(const HaveItem& item);

}  // namespace seirinki::XdGUI
