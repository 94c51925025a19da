#include "field/actors/partial_walls.h"

#include "field/actors/land_types.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

bool is_within_bound(const GameLib& app, int rank, int kind) {
    return rank <= rank_bound(app, kind) && app.atrWlkCnt[kind] > 0;
}

}  // namespace

int hedge_hit_chk(const GameLib& app, int rank, const CornerMove& move, PixelPosition cell) {
    for (int i = 0; i < 4; ++i) {
        if (!is_within_bound(app, rank, kFirstEdgeWall + i)) continue;
        return wall_blocks(static_cast<Side>(i), move, cell, step_length(app)) ? rank : -1;
    }
    return rank;
}

int L_hit_chk(const GameLib& app, int rank, const CornerMove& move, PixelPosition cell) {
    const int step = step_length(app);
    const bool upper = is_within_bound(app, rank, kFirstCornerWall + 1);
    if (!upper && !is_within_bound(app, rank, kLastCornerWall)) return rank;
    if (wall_blocks(upper ? Side::top : Side::bottom, move, cell, step)) return rank;
    const bool right = rank > rank_bound(app, upper ? kFirstCornerWall : kFirstCornerWall + 2);
    return wall_blocks(right ? Side::right : Side::left, move, cell, step) ? rank : -1;
}

int blk_hit_chk(const GameLib& app, int rank, const PixelRect& body, PixelPosition cell) {
    for (int quarter = 0; quarter < 4; ++quarter) {
        if (!is_within_bound(app, rank, kFirstQuarterWall + quarter)) continue;
        return quarter_wall_blocks(quarter, body, cell, step_length(app)) ? rank : -1;
    }
    return rank;
}

}  // namespace seirinki
