#pragma once

namespace seirinki {
struct GameLib;

/// Returns how many cells further down the player would land if it jumped from a ledge at (x, y),
/// or 0 if it can't jump. It can only jump while it pushes down against the ledge.
int ply_jump_chk_sub(GameLib& app, int x, int y, int facing);

/// Starts a jump if there is a ledge at (x, y).
void try_jump_down(GameLib& app, int x, int y);
bool is_jumping(const GameLib& app);
/// Whether the party is jumping, hopping or falling. Events that start by themselves wait until the
/// party is on the ground. Otherwise it would hang in the air during the event, and then continue
/// to its old target even if a scene had moved it elsewhere.
bool is_off_ground(const GameLib& app);
/// Runs one frame of the jump: a little up, then down to the landing.
void update_jump(GameLib& app);

}  // namespace seirinki
