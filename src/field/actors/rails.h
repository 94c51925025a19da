#pragma once

namespace seirinki {
struct GameLib;

// Rails are straight tracks between two cells. The party gets on at the first cell by walking in
// the rail's direction, glides forward and back by keys or to a tapped place, and gets off where a
// rail begins. A game that was saved on a rail continues there.

/// Runs one frame on a rail; true if the party is on one, and so doesn't walk.
bool UpdateRailMove(GameLib& app);
/// Puts the party back onto its rail when a saved game continues.
void LoadRailMode(GameLib& app);

}  // namespace seirinki
