#pragma once

#include <string>

#include "features/rewards.h"

namespace seirinki::XdGUI {

/// Shows what a quest, missions or the pass have just brought, in a flash of light; else says what
/// to tell the player.
std::string show_received(GameLib& app, Received how, std::string no_room);

}  // namespace seirinki::XdGUI
