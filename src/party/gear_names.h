#pragma once

#include <string>

#include "party/gear.h"

// Names of weapons and armour: the item, "＋" and its level, in a colour that tells how many of its
// first two slots are filled.

namespace seirinki {

/// How the colour is written: as a command of screen texts, of messages, or not at all.
enum class NameForm { screen, message, plain };

std::string gear_name(int item, int level, int slots, NameForm form);
/// The name of the piece at a position.
std::string gear_name(const GameLib& app, Gear gear, int position, NameForm form);

}  // namespace seirinki
