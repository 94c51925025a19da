#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Characters that serve as floor where the map has none. Some lie still, some travel between two
// cells (`floor` in a map) and carry the characters on them, and a block that falls into a hole
// becomes one.

/// Adds a floor to the map, or removes it.
void kotei_flo_req(GameLib& app, int num);
void kotei_flo_free(GameLib& app, int num);
/// Whether a floor lies still over a cell, so that characters can step on and off.
bool kotei_flo_chk(const GameLib& app, int mx, int my);
/// The floor under a character, also while that floor travels; -1 for none.
int mov_flo_dis_chk(const GameLib& app, int num);

/// Sets up a block when the map's characters are created: puts it where it was left.
void block_comes(GameLib& app, int num);
/// Call it when a pushed block has stopped. In a hole it becomes floor; on a goal it starts the
/// goal's event, and the result is true.
bool block_rests(GameLib& app, int num);

/// Runs one frame of the travelling floors.
void run_floors(GameLib& app);
/// The travelling floor that carries a character over a hole, -1 for none.
int ferry_under(GameLib& app, int num);
/// Whether a floor carries a character along in this frame.
bool travels_on_floor(const GameLib& app, int num);

}  // namespace seirinki
