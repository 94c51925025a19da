#pragma once

namespace seirinki {
struct GameLib;

/// Waits until an action has been seen, and applies once what follows from it.
void show_after_effects(GameLib& app);
/// Makes the damage final.
void commit_action(GameLib& app);

}  // namespace seirinki
