#pragma once

#include <string>

#include "party/gear.h"

// Display names of weapons and armour: the item's name, "＋" and the level. The colour shows how
// many of the first two slots are filled.

namespace seirinki {

/// How the colour is encoded: as a markup command for screen texts or for messages, or not at all.
enum class NameMarkup { screen, message, plain };

std::string gear_name(int item, int level, int filled_slots, NameMarkup markup);
/// The name of the piece at a position.
std::string gear_name(const GameLib& app, GearKind gear, int position, NameMarkup markup);

}  // namespace seirinki
