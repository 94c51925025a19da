#pragma once

#include "runtime/ui/binder.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// The state of a purchase. It determines the shopkeeper's face and line.
enum class AtCounter { waits, chosen, too_dear, done };

/// Shows the shopkeeper with a matching face and line, in the template's block `keeper`.
void show_keeper(GameLib& app, const rt::ui::Mapper& screen, AtCounter what);

}  // namespace seirinki::XdGUI
