#pragma once

namespace seirinki {
struct GameLib;

// Rails are straight tracks between two cells. The party gets on at the first cell by walking in
// the rail's direction. It then glides back and forth by keys or to a tapped place. It can only get
// off at a cell where this or another rail begins, by moving in any direction other than that
// rail's. If the game was saved on a rail, the party continues there.

/// Runs one frame on a rail. Returns true if the party is on a rail, and therefore doesn't walk.
bool UpdateRailMove(GameLib& app);
/// Puts the party back onto its rail when a save is loaded.
void LoadRailMode(GameLib& app);

}  // namespace seirinki
