#include "field/actors/shapes.h"

#include <algorithm>

#include "field/actors/land.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kHalfWidth = kCell / 2;

bool covers(const GameLib& app, int rank, int kind) {
    return rank <= bound(app, kind) && app.atrWlkCnt[kind] > 0;
}

}  // namespace

bool wall_blocks(Side side, const CornerWay& way, Dot cell, int step) {
    const auto [x0, x1] = std::minmax(way.from.x, way.to.x);
    const auto [y0, y1] = std::minmax(way.from.y, way.to.y);
    const bool at_top = way.corner < 2, at_left = way.corner % 2 == 0;
    switch (side) {
        case Side::top:
            if (y1 >= cell.y && y0 <= cell.y + step) return true;
            return !at_top && y0 - cell.y - step <= kCell;
        case Side::bottom:
            if (y0 <= cell.y + kCell && y1 >= cell.y + kHalfWidth) return true;
            return at_top && y0 > cell.y - kHalfWidth - 1;
        case Side::left:
            if (x1 >= cell.x && x0 <= cell.x + step) return true;
            return !at_left && x0 - cell.x - step <= kCell;
        case Side::right:
            if (x0 <= cell.x + kCell && x1 >= cell.x + kCell - 2 * step) return true;
            return at_left && x0 >= cell.x - 2 * step;
    }
    return true;
}

bool piece_blocks(int quarter, const Body& body, Dot cell, int step) {
    const Dot last = {body.x + body.w - 1, body.y + body.h - 1};
    const bool right = quarter & 1, bottom = quarter & 2;
    const bool across = right ? body.x <= cell.x + kCell && last.x >= cell.x + kCell - 2 * step
                              : last.x >= cell.x && body.x <= cell.x + step;
    const bool down = bottom ? body.y <= cell.y + kCell && last.y >= cell.y + kHalfWidth
                             : last.y >= cell.y && body.y <= cell.y + step;
    return across && down;
}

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
