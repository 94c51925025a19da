#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Characters that make a floor where there is none. Some lie still, some travel between two cells
// (`floor` in a map) and carry whoever stands on them, and a block that falls into a hole becomes
// one.

/// A floor comes to the map, or goes.
void kotei_flo_req(GameLib& app, int num);
void kotei_flo_free(GameLib& app, int num);
/// Whether one lies still over a cell: there one can step on and off.
bool kotei_flo_chk(const GameLib& app, int mx, int my);
/// The floor under somebody, also while it travels; -1 for none.
int mov_flo_dis_chk(const GameLib& app, int num);

/// A block comes to the map: to where it was left.
void block_comes(GameLib& app, int num);
/// A block has come to rest. In a hole it becomes a part of the way. True when that begins an
/// event.
bool block_rests(GameLib& app, int num);

/// One frame of those that travel.
void run_floors(GameLib& app);
/// The travelling floor on which somebody is over a hole, -1 for none.
int ferry_under(GameLib& app, int num);
/// Whether a floor takes somebody along in this frame.
bool travels_on_floor(const GameLib& app, int num);

}  // namespace seirinki
