#pragma once

namespace seirinki {
struct GameLib;

/// Prepares new and loaded games: both begin with an empty history of messages, and a loaded one
/// completes a fade of the scene's tint. Call it once for every engine object, at start-up.
void scripts_init(GameLib& app);

}  // namespace seirinki
