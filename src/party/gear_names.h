#pragma once

#include <string>

#include "party/gear.h"

// Display names of weapons and armour: the item's name, "＋" and the level. The colour shows how
// many of the first two slots are filled.

namespace seirinki {

/// How the colour is encoded: as a markup command for screen texts or for messages, or not at all.
enum class NameForm { screen, message, plain };

std::string gear_name(int item, int level, int slots, NameForm form);
/// The name of the piece at a position.
std::string gear_name(const GameLib& app, Gear gear, int position, NameForm form);

}  // namespace seirinki
