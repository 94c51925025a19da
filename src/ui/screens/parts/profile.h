#pragma once

#include "runtime/ui/binder.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Somebody's catch phrase and the lines about them, under the names that templates give them.
void show_profile(const GameLib& app, const rt::ui::Mapper& screen, int character);

}  // namespace seirinki::XdGUI
