/*
 * Decides whether a wall that fills only part of a cell stops a move. Each test finds the wall's
 * shape from the terrain number, then checks it against a moving corner or the whole body. It
 * returns the terrain if the wall blocks or no shape matches, else -1, which the caller turns into
 * 0.
 */
#include "field/actors/partial_walls.h"

#include "field/actors/terrain.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Whether a terrain isn't above the last one of a kind. To find the kind of a terrain, test the
/// kinds in the order of their terrains.
bool is_up_to_kind(const GameLib& app, int terrain, int kind) {
    return terrain <= terrain_bound(app, kind) && app.atrWlkCnt[kind] > 0;
}

}  // namespace

int hedge_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell) {
    struct SideWall {
        TerrainKind kind;
        Side side;
    };
    constexpr SideWall kSideWalls[] = {{kTopWall, Side::top},
                                       {kBottomWall, Side::bottom},
                                       {kLeftWall, Side::left},
                                       {kRightWall, Side::right}};
    for (const SideWall& wall : kSideWalls) {
        if (!is_up_to_kind(app, terrain, wall.kind)) continue;
        // The first match must decide: a bottom wall's terrain is also within the bounds of the
        // left and right walls.
        return wall_blocks(wall.side, move, cell, step_length(app)) ? terrain : -1;
    }
    return terrain;
}

int L_hit_chk(const GameLib& app, int terrain, const CornerMove& move, PixelPosition cell) {
    const int step = step_length(app);
    const bool has_top_wall = is_up_to_kind(app, terrain, kTopRightWall);
    if (!has_top_wall && !is_up_to_kind(app, terrain, kBottomRightWall)) return terrain;
    if (wall_blocks(has_top_wall ? Side::top : Side::bottom, move, cell, step)) return terrain;
    // `has_top_wall` covers both top shapes, so only a terrain beyond the left one's bound has its
    // side wall on the right.
    const bool right = terrain > terrain_bound(app, has_top_wall ? kTopLeftWall : kBottomLeftWall);
    return wall_blocks(right ? Side::right : Side::left, move, cell, step) ? terrain : -1;
}

int blk_hit_chk(const GameLib& app, int terrain, const PixelRect& body, PixelPosition cell) {
    for (int quarter = 0; quarter < 4; ++quarter) {
        // Relies on the four quarter kinds being consecutive, in the order that
        // `quarter_wall_blocks` expects.
        if (!is_up_to_kind(app, terrain, kTopLeftQuarter + quarter)) continue;
        return quarter_wall_blocks(quarter, body, cell, step_length(app)) ? terrain : -1;
    }
    return terrain;
}

}  // namespace seirinki
