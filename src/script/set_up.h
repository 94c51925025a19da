#pragma once

namespace seirinki {
struct GameLib;

/// Registers what scripts have to do when a game begins or a save is loaded: both clear the message
/// history, and loading also completes a running fade of the scene's tint. Call once for every
/// engine object, at start-up.
void scripts_init(GameLib& app);

}  // namespace seirinki
