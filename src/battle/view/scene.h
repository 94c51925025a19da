#pragma once

namespace seirinki {
struct GameLib;

// Everything that a battle puts into the scene: background, battlers, shadows, effects, light. It
// is loaded step by step while the battle is set up, and removed all at once.

/// Loads the background, and the sheet with digits and icons. The models of battlers are loaded one
/// by one (models.h).
bool load_battle_scene(GameLib& app);
/// Shows the scene once all battlers are loaded: places the camera and has the party run in.
void open_battle_scene(GameLib& app);

/// Clears the scene, whichever way the battle is left: won, lost, fled, fought again, or given up
/// for the title. The party's models and the background are only hidden, for the next battle.
void leave_battle_scene(GameLib& app);

}  // namespace seirinki
