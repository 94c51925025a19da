#pragma once

namespace seirinki {
struct GameLib;

// The staff roll: names rise over pictures of the story, and below them the party walks home
// through the landscapes of its journey. `genCnt` is the progress of the roll, which runs faster
// while the confirm key is held.

void start_roll(GameLib& app);
/// Draws the pictures, the landscape and the party. `speed` is the amount by which `genCnt` grows
/// per frame.
void draw_journey(GameLib& app, int speed);
/// Draws the names over the pictures. Returns false once the last name is gone.
bool draw_credits(GameLib& app);
void end_roll(GameLib& app);

}  // namespace seirinki
