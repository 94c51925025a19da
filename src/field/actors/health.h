#pragma once

namespace seirinki {
struct GameLib;

// Shows the damage that the party takes on the map: the screen turns red, the leader winces, and a
// number with the lost HP rises. A row at the bottom shows the HP of all members as long as one of
// them isn't at full HP.

/// Starts showing damage: the ground or a fall has cost the leader so many HP.
void show_harm(GameLib& app, int loss);
/// How far a wince moves the leader to the side, in dots; 0 for other characters.
int wince(const GameLib& app, int character);

/// Draws the damage and the HP over the map. Call it once in each frame in which the party is free.
void draw_health(GameLib& app);

}  // namespace seirinki
