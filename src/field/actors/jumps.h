#pragma once

namespace seirinki {
struct GameLib;

/// Whether the player, pushing down against a ledge at (x, y), can jump from it; tells how many
/// cells further down it lands, 0 for not at all.
int ply_jump_chk_sub(GameLib& app, int x, int y, int facing);

/// Begins the jump from a ledge if there is one.
void jump_down(GameLib& app, int x, int y);
bool jumping(const GameLib& app);
/// The party jumps, hops or falls. What begins by itself waits until it stands: else it would hang
/// there meanwhile, and go on to where it was bound also when a scene has led it away.
bool off_the_ground(const GameLib& app);
/// One frame of the jump: a little up, then down to the landing.
void continue_jump(GameLib& app);

}  // namespace seirinki
