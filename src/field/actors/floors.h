#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {

// Floors are characters that serve as ground where the map has none. Some stay in place. Others
// travel between two cells (`floor` in a map) and carry the characters on them. A block that is
// pushed into a hole also becomes a floor.

/// Add a floor to the map, or remove it.
void kotei_flo_req(GameLib& app, int num);
void kotei_flo_free(GameLib& app, int num);
/// Whether a floor has stopped over a cell, so that characters can step on and off.
bool kotei_flo_chk(const GameLib& app, int mx, int my);
/// Returns the floor under a character, even while that floor is moving, or -1 if there is none.
int mov_flo_dis_chk(const GameLib& app, int num);

/// Values of a block's facing, which determines whether the block can be pushed. Blocks with any
/// other facing can always be pushed.
inline constexpr int kNotPushable = 0, kPushableOnce = 1;
/// Sets up a block when the map's characters are created. After loading a save, the block is at its
/// saved position.
void set_up_block(GameLib& app, int num);
/// Call when a pushed block has stopped. In a hole, the block becomes floor. On a goal, it starts
/// the goal's event, and the function returns true.
bool handle_stopped_block(GameLib& app, int num);

/// Runs one frame of the travelling floors.
void update_floors(GameLib& app);
/// Returns the travelling floor that carries a character over a hole, or -1 if there is none.
int moving_floor_over_hole(GameLib& app, int num);
/// Whether a floor is carrying a character in this frame.
bool is_carried_by_floor(const GameLib& app, int num);

}  // namespace seirinki
