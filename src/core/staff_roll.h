#pragma once

namespace seirinki {
struct GameLib;

// The staff roll: names rise over the story's pictures, and below them the party walks home through
// every land. `genCnt` is how far the roll is; it runs faster while the confirm key is held.

void begin_roll(GameLib& app);
/// Draws the pictures, the land and the party. `speed` is by how much `genCnt` grows in a frame.
void draw_way_home(GameLib& app, int speed);
/// Draws the names over them. Returns false once the last one is gone.
bool draw_names(GameLib& app);
void end_roll(GameLib& app);

}  // namespace seirinki
