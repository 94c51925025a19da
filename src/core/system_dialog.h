#pragma once

namespace seirinki {
struct GameLib;

/// Draws the open message box, and closes it when the player confirms, but not before 5 frames have
/// passed. Returns false if no message box is open.
bool drawDialog(GameLib& app);

}  // namespace seirinki
