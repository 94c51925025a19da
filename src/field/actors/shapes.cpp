/*
 * Tests whether part of a cell stops a movement: upper bounds on the rank select the shape, whose
 * geometry then yields the rank if it blocks or -1 if not; a rank that no shape covers comes back
 * unchanged.
 */
#include "field/actors/shapes.h"

#include "field/actors/land.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Checks no lower bound, so callers must try kinds in ascending order and take the first match.
bool covers(const GameLib& app, int rank, int kind) {
    return rank <= bound(app, kind) && app.atrWlkCnt[kind] > 0;
}

}  // namespace

int hedge_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell) {
    for (int i = 0; i < 4; ++i) {
        if (!covers(app, rank, kHedge + i)) continue;
        return wall_blocks(static_cast<Side>(i), way, cell, step_length(app)) ? rank : -1;
    }
    return rank;
}

int L_hit_chk(const GameLib& app, int rank, const CornerWay& way, Dot cell) {
    const int step = step_length(app);
    const bool upper = covers(app, rank, kCorner + 1);
    if (!upper && !covers(app, rank, kCorners)) return rank;
    if (wall_blocks(upper ? Side::top : Side::bottom, way, cell, step)) return rank;
    // Within the upper or lower pair, a rank above the first kind's bound has its vertical wall on
    // the right.
    const bool right = rank > bound(app, upper ? kCorner : kCorner + 2);
    return wall_blocks(right ? Side::right : Side::left, way, cell, step) ? rank : -1;
}

int blk_hit_chk(const GameLib& app, int rank, const Body& body, Dot cell) {
    for (int quarter = 0; quarter < 4; ++quarter) {
        if (!covers(app, rank, kBlock + quarter)) continue;
        return piece_blocks(quarter, body, cell, step_length(app)) ? rank : -1;
    }
    return rank;
}

}  // namespace seirinki
