#pragma once

namespace seirinki {
struct GameLib;

// All that a battle puts into the scene: ground, fighters, shadows, effects, light. It comes in
// step by step while the battle is set up, and goes at once.

/// The ground, and the sheet with digits and icons. Models of fighters come one by one.
bool load_battle_scene(GameLib& app);
/// Everybody is there: the camera takes its place and the party steps in.
void open_battle_scene(GameLib& app);

/// Takes everything away, whichever way the battle is left: won, lost, fled, fought again, or given
/// up for the title. The party's models and the ground rest for the next battle.
void leave_battle_scene(GameLib& app);

}  // namespace seirinki
