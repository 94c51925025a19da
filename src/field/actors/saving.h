#pragma once

namespace seirinki {
struct GameLib;

// Saves the game automatically: as soon as the party stands still, and right after a scene, a fight
// or a look into the menu, because a player who runs on might lose a fight first. The game is never
// saved in the middle of a scene: the rest of the scene would be lost when that game is loaded.

/// Saves when the party has stopped, or when a scene has just ended. Call it once in each frame in
/// which the party may walk.
void save_after_walk(GameLib& app, bool walks);
/// Requests a save as soon as the party is free, even if it then stands still or runs on at once.
/// Call it while a scene runs.
void save_after_scene(GameLib& app);
/// Whether a scene is over and still has to be saved. The party meets no enemies until then: after
/// a defeat the player would have to see the scene again.
bool is_scene_unsaved(const GameLib& app);
/// Saves to the automatic slot where the party stands, unless the place locks the field's menu.
void save_here(GameLib& app);

}  // namespace seirinki
