#pragma once

namespace seirinki {
struct GameLib;

// Rails are straight tracks between two cells. One gets on at the first cell by walking in their
// direction, glides forward and back by keys or to a tapped place, and gets off where a rail
// begins. A saved game goes on upon its rail.

/// One frame; true when the player has glided, and doesn't walk.
bool UpdateRailMove(GameLib& app);
/// Puts a party that goes on with a saved game back onto its rail.
void LoadRailMode(GameLib& app);

}  // namespace seirinki
