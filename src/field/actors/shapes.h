#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Part-cell walls against one corner of somebody who moves, or against the whole body. `cell` is
// the top left dot of the wall's cell, `step` the length of a step.

/// The way of a corner, from where to where.
struct CornerWay {
    int corner;
    Dot from, to;
};

/// Sides of a cell along which a wall can stand.
enum class Side { top, bottom, left, right };

bool wall_blocks(Side side, const CornerWay& way, Dot cell, int step);
/// `quarter`: the piece's corner of the cell, numbered as those of a body.
bool piece_blocks(int quarter, const Body& body, Dot cell, int step);

// The same by rank; the answer is the rank when it blocks, else -1.
int hedge_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell);
int L_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell);
int blk_hit_chk(const GameLib& app, int rank, const Body& body, Dot cell);

}  // namespace seirinki
