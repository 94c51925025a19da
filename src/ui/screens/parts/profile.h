#pragma once

#include "runtime/ui/binder.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// Writes the title and the profile of a character into the texts of a template.
void show_profile(const GameLib& app, const rt::ui::Mapper& screen, int character);

}  // namespace seirinki::XdGUI
