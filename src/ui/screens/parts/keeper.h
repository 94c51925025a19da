#pragma once

#include "runtime/ui/binder.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// What has happened at the counter.
enum class AtCounter { waits, chosen, too_dear, done };

/// Whoever keeps the shop looks up and says a word; on the block `keeper`.
void show_keeper(GameLib& app, const rt::ui::Mapper& screen, AtCounter what);

}  // namespace seirinki::XdGUI
