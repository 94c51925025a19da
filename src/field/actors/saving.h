#pragma once

namespace seirinki {
struct GameLib;

// When the game is saved by itself: as soon as somebody rests, and right after a scene, a fight or
// a look into the menu, for whoever runs on may lose a fight first. It is never saved in the middle
// of a scene: who went on from there would have lost the rest of it.

/// Once in each frame in which the party may walk.
void save_after_walk(GameLib& app, bool walks);
/// While a scene runs: what it changes is kept as soon as the party is free, also for whoever takes
/// no step, or runs on at once.
void save_after_scene(GameLib& app);
/// Whether a scene is over and still has to be saved. Nobody meets enemies until then: who lost to
/// them would see it again.
bool is_scene_unsaved(const GameLib& app);
/// Writes the automatic slot where the party stands, unless the place forbids it as it does the
/// menu.
void save_here(GameLib& app);

}  // namespace seirinki
