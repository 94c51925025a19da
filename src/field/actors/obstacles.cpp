#include <array>
#include <cstdlib>

#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/crossings.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/rides.h"
#include "field/actors/shapes.h"
#include "field/actors/steps.h"
#include "field/actors/warps.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kHighestClimb = 13;

Dot cell_of(Dot at) { return {at.x / kCell, at.y / kCell}; }
Dot corner_of(Dot cell) { return {cell.x * kCell, cell.y * kCell}; }

int rank_at(GameLib& app, int num, Dot cell) {
    return map_hit_get(app, num, cell.x, cell.y, false, -1);
}

int level_at(const GameLib& app, Dot cell) { return map_dat_height_get(app, cell.x, cell.y, -1); }

bool stairs(const GameLib& app, int rank) { return rank < bound(app, kStairs); }

/// Returns `rank`, or 0 if `rank` is a wall that fills only part of its cell and doesn't block the
/// move.
int after_shape(const GameLib& app, int rank, const CornerWay& way, const Body& body, Dot cell) {
    if (rank <= bound(app, kShipBound) || rank > bound(app, kBlocks)) return rank;
    const Dot at = corner_of(cell);
    const int hit =
        rank <= bound(app, kHedges) && app.atrCnt_hedge_hit > 0 ? hedge_hit_chk(app, rank, way, at)
        : rank <= bound(app, kCorners) && app.atrCnt_L_hit > 0  ? L_hit_chk(app, rank, way, at)
        : app.atrCnt_blk_hit > 0                                ? blk_hit_chk(app, rank, body, at)
                                                                : rank;
    return hit == -1 ? 0 : hit;
}

/// Tests one step for collisions, corner by corner.
class StepTest {
  public:
    StepTest(GameLib& game, int character, int x, int y, int towards)
        : app(game),
          num(character),
          facing(towards),
          to(body_at(game, character, x, y)),
          from(body_at(game, character, game.gchr_object_x[character],
                       game.gchr_object_y[character])),
          straddles(IsGchrHeightStep(game, character)) {}

    int run(Test test) {
        int rank = 0;
        for (const int corner : GDAT::move_point_tbl[facing]) {
            Corner& now = corners[count++];
            now.number = corner;
            rank = check(now);
            if (blocked(app, rank)) return rank;
        }
        for (int i = 1; i < count; ++i) {
            const bool on_stairs = stairs(app, corners[0].rank) || stairs(app, corners[i].rank);
            // The body is between two levels: the step is possible, and the corners keep their
            // levels.
            if (!on_stairs && corners[0].level != corners[i].level) return move_ok_hit_get(app);
        }
        if (test == Test::question) return rank;
        for (int i = 0; i < count; ++i) {
            app.gchr_height[num][corners[i].number] = static_cast<std::int8_t>(corners[i].level);
        }
        return rank;
    }

  private:
    struct Corner {
        int number = 0, rank = 0, level = 0;
    };

    int wall() const { return bound(app, kPassable); }
    bool diagonal() const { return facing > 3; }
    bool below_crossing() const { return app.sys->m_IsMultiLevelCrossing; }

    int check(Corner& now) {
        const Dot at = to.corner(now.number), start = from.corner(now.number);
        const Dot cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return wall();
        int rank = now.rank = rank_at(app, num, cell);
        int base = app.map_hit_base;
        const int there = level_at(app, cell);
        now.level = own_level(now.number, cell);
        if (num == app.plyIdx && in_airship(app)) {
            if (there == kNoFloor) {
                app.sys->m_IsLockNuruMoveCheck = true;
                return wall();
            }
            now.level = there;
        }
        if (now.level != there && app.gchr_move_type[num] != movement::paces) {
            rank = now.level > there ? step_down(now, rank, cell, there, cell_of(start))
                                     : step_up(now, rank, cell, there, cell_of(start));
            base = app.map_hit_base;
            if (rank & kSomebody) return rank;
        }
        const bool block = app.gchr_char_type[num] == kind::push_block;
        if (block && (stairs(app, rank) || stairs(app, base))) return rank | kSomebody;
        if (!passable(app, rank) && CanMoveHeightUnderMLC(app, now.level, cell.x, cell.y)) {
            rank = move_ok_hit_get(app);
        }
        rank = after_shape(app, rank, {now.number, start, at}, to, cell);
        return blocked(app, rank) ? behind_wall(rank) : somebody_at(at, rank);
    }

    int own_level(int corner, Dot cell) const {
        if (below_crossing()) return app.sys->m_HeiMultiLevelCrossing;
        const bool climbs_down = (facing == 6 || facing == 7) && straddles;
        if (IsOnMLCData(app, cell.x, cell.y) || climbs_down) return GetGchrHeightLow(app, num);
        return app.gchr_height[num][corner];
    }

    int step_down(Corner& now, int rank, Dot cell, int there, Dot start) {
        if (now.level - there > kHighestClimb) return wall();
        if (IsOnMLCData(app, start.x, start.y)) {
            app.sys->m_IsLockNuruMoveCheck = true;
            return wall();
        }
        return by_stairs(now, rank, now.rank, cell, there);
    }

    int step_up(Corner& now, int rank, Dot cell, int there, Dot start) {
        now.rank = rank_at(app, num, start);
        const bool crossing = IsOnMLCData(app, cell.x, cell.y);
        const bool too_high = there - now.level > kHighestClimb;
        if (crossing) return below_crossing() ? rank : go_below(now, rank, there);
        if (too_high) return wall();
        // A character can't climb a ledge diagonally, but it may still be able to move along the
        // ledge.
        if (diagonal() && !app.sys->m_IsOnStairs && !below_crossing()) return rank | kSomebody;
        return by_stairs(now, rank, now.rank, cell, there);
    }

    int by_stairs(Corner& now, int rank, int stairs_rank, Dot cell, int there) {
        if (below_crossing() || !IsTotiKaidan(app, stairs_rank, num, cell.x, cell.y)) return wall();
        now.level = there;
        return rank;
    }

    int go_below(const Corner& now, int rank, int there) {
        if (num != app.plyIdx) return rank;
        if (diagonal() && there == kNoFloor) return wall();
        enter_crossing(app, now.level);
        if (!diagonal() || (!straddles && !app.sys->m_IsOnStairs)) return rank;
        gchr_hig_set(app, num, now.level);
        return wall();
    }

    /// Returns the rank for a corner that is blocked by a wall. Also checks the other corner, which
    /// may touch a character or a warp.
    int behind_wall(int rank) {
        const bool first = count == 1 && !diagonal();
        if (!first || (rank & kSomebody) || app.gchr_char_type[num] != kind::somebody) return rank;
        const Dot other = to.corner(GDAT::move_point_tbl[facing][1]);
        if (chr_hit_chk_sub(app, num, other, {.own_level = below_crossing()}) > 0) return kSomebody;
        return held_by_warp(app, num, other.x, other.y) ? rank | kSomebody : rank;
    }

    int somebody_at(Dot at, int rank) {
        const int other =
            chr_hit_chk_sub(app, num, at, {.own_level = below_crossing(), .townsfolk_rules = true});
        if (other < 0) return held_by_warp(app, num, at.x, at.y) ? rank | kSomebody : rank;
        if (num == app.plyIdx && app.gchr_char_type[other] == kind::townsperson) {
            app.ply_hit_mst = 1;
        }
        return rank | kSomebody;
    }

    GameLib& app;
    const int num, facing;
    const Body to, from;
    const bool straddles;
    std::array<Corner, 3> corners{};
    int count = 0;
};

/// Returns the height level of one corner of a character, for comparison with the level `there` of
/// the land at this corner. While a character that walks diagonally slides straight up or down
/// along an obstacle, the result is adjusted, so that stairs and ledges beside the character don't
/// stop it.
int sliding_level(GameLib& app, int num, int corner, int rank, Dot cell, int there, int facing) {
    const int level = app.gchr_height[num][corner];
    const bool vertical = facing == 1 || facing == 3;
    if (app.gchr_move_muki[num] < 4 || !vertical) return level;
    if (IsTotiKaidan(app, rank, num, cell.x, cell.y)) {
        return std::abs(level - there) < 2 ? there : level;
    }
    return IsGchrHeightStep(app, num) ? GetGchrHeightLow(app, num) + (facing == 1) : level;
}

}  // namespace

int mov_hit_chk(GameLib& app, int num, int x, int y, int facing, Test test) {
    if (app.gchr_move_type[num] == movement::travels || facing < 0 || facing > 7) return 0;
    return StepTest(app, num, x, y, facing).run(test);
}

int land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing) {
    const Body to = body_at(app, num, x, y), from = body(app, num);
    bool no_floor = false;
    for (const int corner : GDAT::move_point_tbl2[app.gchr_move_muki[num] & 3]) {
        const Dot at = to.corner(corner), start = from.corner(corner), cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return 0;
        const int start_rank = rank_at(app, num, cell_of(start));
        int rank = rank_at(app, num, cell);
        const int land = level_at(app, cell);
        const bool below = num == app.plyIdx && app.sys->m_IsMultiLevelCrossing &&
                           IsOnMLCData(app, cell.x, cell.y);
        const int there = below ? app.sys->m_HeiMultiLevelCrossing : land;
        const int own = sliding_level(app, num, corner, rank, cell, there, slide_facing);
        const bool on_stairs = stairs(app, start_rank) || stairs(app, rank);
        if (!on_stairs && own != there) return 0;
        if (there == kNoFloor && stairs(app, rank)) return 0;
        if (there < kNoFloor) rank = after_shape(app, rank, {corner, start, at}, to, cell);
        if (below && there < land) rank = 0;
        if (!passable(app, rank)) return 0;
        no_floor = no_floor || there == kNoFloor;
    }
    return no_floor ? 2 : 1;
}

}  // namespace seirinki
