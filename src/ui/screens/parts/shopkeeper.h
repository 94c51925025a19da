#pragma once

#include "runtime/ui/binder.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// The state of a purchase. It determines the shopkeeper's face and line.
enum class PurchaseState { idle, chosen, too_expensive, finished };

/// Shows the shopkeeper with a matching face and line, in the template's block `keeper`.
void show_shopkeeper(GameLib& app, const rt::ui::Mapper& screen, PurchaseState state);

}  // namespace seirinki::XdGUI
