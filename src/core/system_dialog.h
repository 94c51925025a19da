#pragma once

namespace seirinki {
struct GameLib;

/// Draws the open message box and closes it when it was confirmed, at the earliest after 5 frames.
/// False when none is open.
bool drawDialog(GameLib& app);

}  // namespace seirinki
