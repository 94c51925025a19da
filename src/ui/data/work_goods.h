#pragma once

#include "party/lists.h"
#include "ui/framework/tabs.h"

// Lists that the engine keeps in the work area `Wk` while a screen is open, and that screens read
// through `GetItemList`: what the pot takes.

namespace seirinki {
struct GameLib;

/// Fills the work area with what the pot takes: nothing locked, nothing without points.
void SetEnaziTuboItemList(GameLib& app);
/// One of the pot's four tabs. A row's price is its points.
HaveItems GetEnaziTuboList(const GameLib& app, XdGUI::EItemType type);

}  // namespace seirinki
