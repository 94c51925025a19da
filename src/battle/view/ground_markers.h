#pragma once

namespace seirinki {
struct GameLib;

// Loads the markers on the ground of the scene. They show where a command is aimed and which other
// places it reaches: red among enemies, blue within the party.

void load_ground_markers(GameLib& app);
/// Draws the markers for this frame. There are none unless a target is being chosen.
void draw_ground_markers(GameLib& app);

}  // namespace seirinki
