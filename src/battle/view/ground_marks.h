#pragma once

namespace seirinki {
struct GameLib;

// Marks on the ground of the scene tell where a command is aimed and which other places it reaches:
// red among enemies, blue within the party.

void load_ground_marks(GameLib& app);
/// Draws the marks for this frame; none unless a target is being chosen.
void draw_ground_marks(GameLib& app);

}  // namespace seirinki
