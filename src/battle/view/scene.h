#pragma once

namespace seirinki {
struct GameLib;

// Everything that a battle adds to the scene: background, battlers, shadows, effects, light. It is
// loaded step by step while the battle is set up, and removed all at once.

/// Loads the background, and the sheet with digits and icons. The models of battlers are loaded one
/// by one (see models.h).
bool load_battle_scene(GameLib& app);
/// Shows the scene once all battlers have been loaded: positions the camera and makes the party run
/// in.
void open_battle_scene(GameLib& app);

/// Clears the scene, however the battle ends: won, lost, escaped, fought again, or abandoned for
/// the title screen. The party's models and the background are only hidden, so that the next battle
/// can reuse them.
void leave_battle_scene(GameLib& app);

}  // namespace seirinki
