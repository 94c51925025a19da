#pragma once

namespace seirinki {
struct GameLib;

// Saves the game automatically as soon as the party stands still, and right after a scene, a battle
// or a visit to the menu, because a player who keeps walking might lose a battle before the next
// stop. The game is never saved during a scene, because the rest of the scene would be lost when
// that save is loaded.

/// Saves when the party has stopped, or when a scene has just ended. Call once in each frame in
/// which the party may walk.
void update_autosave(GameLib& app, bool is_walking);
/// Requests a save as soon as the player controls the party again, whether the party then stands
/// still or walks on at once. Call during a scene.
void request_autosave(GameLib& app);
/// Whether a scene has ended but hasn't been saved yet. The party meets no enemies until then.
/// Otherwise the player would have to watch the scene again after a defeat.
bool is_scene_unsaved(const GameLib& app);
/// Saves the game at the party's position to the automatic slot, unless the field's menu is locked
/// there.
void autosave_on_map(GameLib& app);

}  // namespace seirinki
