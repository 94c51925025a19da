#pragma once

namespace seirinki {
struct GameLib;

/// How many cells further down the player would land if it jumped from a ledge at (x, y), 0 if it
/// can't. It can only jump while it pushes down against the ledge.
int ply_jump_chk_sub(GameLib& app, int x, int y, int facing);

/// Starts a jump if there is a ledge at (x, y).
void jump_down(GameLib& app, int x, int y);
bool jumping(const GameLib& app);
/// Whether the party jumps, hops or falls. Events that start by themselves wait until it stands.
/// Otherwise the party would hang in the air during the event, and then continue to its old target
/// even if a scene had moved it elsewhere.
bool off_the_ground(const GameLib& app);
/// Runs one frame of the jump: a little up, then down to the landing.
void continue_jump(GameLib& app);

}  // namespace seirinki
