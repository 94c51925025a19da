#include <array>
#include <cstdlib>

#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/land_types.h"
#include "field/actors/partial_walls.h"
#include "field/actors/steps.h"
#include "field/actors/warps.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kMaxClimb = 13;

PixelPosition cell_of(PixelPosition at) { return {at.x / kCellSize, at.y / kCellSize}; }
PixelPosition cell_origin(PixelPosition cell) { return {cell.x * kCellSize, cell.y * kCellSize}; }

int rank_at(GameLib& app, int num, PixelPosition cell) {
    return map_hit_get(app, num, cell.x, cell.y, false, -1);
}

int level_at(const GameLib& app, PixelPosition cell) {
    return map_dat_height_get(app, cell.x, cell.y, -1);
}

bool is_stairs(const GameLib& app, int rank) { return rank < rank_bound(app, kStairs); }

/// Returns `rank`, or 0 if `rank` is a wall that fills only part of its cell and doesn't block the
/// move.
int rank_after_shape_test(const GameLib& app, int rank, const CornerMove& move,
                          const PixelRect& body, PixelPosition cell) {
    if (rank <= rank_bound(app, kUnshapedBound) || rank > rank_bound(app, kLastQuarterWall))
        return rank;
    const PixelPosition at = cell_origin(cell);
    const int hit = rank <= rank_bound(app, kLastEdgeWall) && app.atrCnt_hedge_hit > 0
                        ? hedge_hit_chk(app, rank, move, at)
                    : rank <= rank_bound(app, kLastCornerWall) && app.atrCnt_L_hit > 0
                        ? L_hit_chk(app, rank, move, at)
                    : app.atrCnt_blk_hit > 0 ? blk_hit_chk(app, rank, body, at)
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
          is_between_levels(IsGchrHeightStep(game, character)) {}

    int run(CollisionTest test) {
        int rank = 0;
        for (const int corner : GDAT::move_point_tbl[facing]) {
            Corner& now = corners[count++];
            now.number = corner;
            rank = check_corner(now);
            if (is_blocked(app, rank)) return rank;
        }
        for (int i = 1; i < count; ++i) {
            const bool on_stairs =
                is_stairs(app, corners[0].rank) || is_stairs(app, corners[i].rank);
            // The body is between two levels: the step is possible, and the corners keep their
            // levels.
            if (!on_stairs && corners[0].level != corners[i].level) return move_ok_hit_get(app);
        }
        if (test == CollisionTest::check_only) return rank;
        for (int i = 0; i < count; ++i) {
            app.gchr_height[num][corners[i].number] = static_cast<std::int8_t>(corners[i].level);
        }
        return rank;
    }

  private:
    struct Corner {
        int number = 0, rank = 0, level = 0;
    };

    int wall_rank() const { return rank_bound(app, kPassable); }
    bool is_diagonal() const { return facing > 3; }
    bool is_below_crossing() const { return app.sys->m_IsMultiLevelCrossing; }

    int check_corner(Corner& now) {
        const PixelPosition at = to.corner(now.number), start = from.corner(now.number);
        const PixelPosition cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return wall_rank();
        int rank = now.rank = rank_at(app, num, cell);
        int base = app.map_hit_base;
        const int land_level = level_at(app, cell);
        now.level = corner_level(now.number, cell);
        if (num == app.plyIdx && in_airship(app)) {
            if (land_level == kNoFloor) {
                app.sys->m_IsLockNuruMoveCheck = true;
                return wall_rank();
            }
            now.level = land_level;
        }
        if (now.level != land_level && app.gchr_move_type[num] != movement::turns_around) {
            rank = now.level > land_level ? step_down(now, rank, cell, land_level, cell_of(start))
                                          : step_up(now, rank, cell, land_level, cell_of(start));
            base = app.map_hit_base;
            if (rank & kObstacleFlag) return rank;
        }
        const bool block = app.gchr_char_type[num] == character_type::push_block;
        if (block && (is_stairs(app, rank) || is_stairs(app, base))) return rank | kObstacleFlag;
        if (!is_passable(app, rank) && CanMoveHeightUnderMLC(app, now.level, cell.x, cell.y)) {
            rank = move_ok_hit_get(app);
        }
        rank = rank_after_shape_test(app, rank, {now.number, start, at}, to, cell);
        return is_blocked(app, rank) ? rank_at_wall(rank) : rank_with_obstacle(at, rank);
    }

    int corner_level(int corner, PixelPosition cell) const {
        if (is_below_crossing()) return app.sys->m_HeiMultiLevelCrossing;
        const bool climbs_down = (facing == 6 || facing == 7) && is_between_levels;
        if (IsOnMLCData(app, cell.x, cell.y) || climbs_down) return GetGchrHeightLow(app, num);
        return app.gchr_height[num][corner];
    }

    int step_down(Corner& now, int rank, PixelPosition cell, int land_level, PixelPosition start) {
        if (now.level - land_level > kMaxClimb) return wall_rank();
        if (IsOnMLCData(app, start.x, start.y)) {
            app.sys->m_IsLockNuruMoveCheck = true;
            return wall_rank();
        }
        return by_stairs(now, rank, now.rank, cell, land_level);
    }

    int step_up(Corner& now, int rank, PixelPosition cell, int land_level, PixelPosition start) {
        now.rank = rank_at(app, num, start);
        const bool crossing = IsOnMLCData(app, cell.x, cell.y);
        const bool too_high = land_level - now.level > kMaxClimb;
        if (crossing)
            return is_below_crossing() ? rank : enter_below_crossing(now, rank, land_level);
        if (too_high) return wall_rank();
        // A character can't climb a ledge diagonally, but it may still be able to move along the
        // ledge.
        if (is_diagonal() && !app.sys->m_IsOnStairs && !is_below_crossing())
            return rank | kObstacleFlag;
        return by_stairs(now, rank, now.rank, cell, land_level);
    }

    int by_stairs(Corner& now, int rank, int stairs_rank, PixelPosition cell, int land_level) {
        if (is_below_crossing() || !IsTotiKaidan(app, stairs_rank, num, cell.x, cell.y))
            return wall_rank();
        now.level = land_level;
        return rank;
    }

    int enter_below_crossing(const Corner& now, int rank, int land_level) {
        if (num != app.plyIdx) return rank;
        if (is_diagonal() && land_level == kNoFloor) return wall_rank();
        enter_crossing(app, now.level);
        if (!is_diagonal() || (!is_between_levels && !app.sys->m_IsOnStairs)) return rank;
        gchr_hig_set(app, num, now.level);
        return wall_rank();
    }

    /// Returns the rank for a corner that is blocked by a wall. Also checks the other corner, which
    /// may touch a character or a warp.
    int rank_at_wall(int rank) {
        const bool first = count == 1 && !is_diagonal();
        if (!first || (rank & kObstacleFlag) || app.gchr_char_type[num] != character_type::person)
            return rank;
        const PixelPosition other = to.corner(GDAT::move_point_tbl[facing][1]);
        if (chr_hit_chk_sub(app, num, other, {.same_level_only = is_below_crossing()}) > 0)
            return kObstacleFlag;
        return is_blocked_by_warp(app, num, other.x, other.y) ? rank | kObstacleFlag : rank;
    }

    int rank_with_obstacle(PixelPosition at, int rank) {
        const int other = chr_hit_chk_sub(
            app, num, at, {.same_level_only = is_below_crossing(), .townsfolk_rules = true});
        if (other < 0)
            return is_blocked_by_warp(app, num, at.x, at.y) ? rank | kObstacleFlag : rank;
        if (num == app.plyIdx && app.gchr_char_type[other] == character_type::townsperson) {
            app.ply_hit_mst = 1;
        }
        return rank | kObstacleFlag;
    }

    GameLib& app;
    const int num, facing;
    const PixelRect to, from;
    const bool is_between_levels;
    std::array<Corner, 3> corners{};
    int count = 0;
};

/// Returns the height level of one corner of a character, for comparison with the level
/// `land_level` of the land at this corner. While a character that walks diagonally slides straight
/// up or down along an obstacle, the result is adjusted, so that stairs and ledges beside the
/// character don't stop it.
int sliding_level(GameLib& app, int num, int corner, int rank, PixelPosition cell, int land_level,
                  int facing) {
    const int level = app.gchr_height[num][corner];
    const bool vertical = facing == 1 || facing == 3;
    if (app.gchr_move_muki[num] < 4 || !vertical) return level;
    if (IsTotiKaidan(app, rank, num, cell.x, cell.y)) {
        return std::abs(level - land_level) < 2 ? land_level : level;
    }
    return IsGchrHeightStep(app, num) ? GetGchrHeightLow(app, num) + (facing == 1) : level;
}

}  // namespace

int mov_hit_chk(GameLib& app, int num, int x, int y, int facing, CollisionTest test) {
    if (app.gchr_move_type[num] == movement::floor || facing < 0 || facing > 7) return 0;
    return StepTest(app, num, x, y, facing).run(test);
}

int land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing) {
    const PixelRect to = body_at(app, num, x, y), from = body(app, num);
    bool no_floor = false;
    for (const int corner : GDAT::move_point_tbl2[app.gchr_move_muki[num] & 3]) {
        const PixelPosition at = to.corner(corner), start = from.corner(corner), cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return 0;
        const int start_rank = rank_at(app, num, cell_of(start));
        int rank = rank_at(app, num, cell);
        const int land = level_at(app, cell);
        const bool below = num == app.plyIdx && app.sys->m_IsMultiLevelCrossing &&
                           IsOnMLCData(app, cell.x, cell.y);
        const int land_level = below ? app.sys->m_HeiMultiLevelCrossing : land;
        const int own = sliding_level(app, num, corner, rank, cell, land_level, slide_facing);
        const bool on_stairs = is_stairs(app, start_rank) || is_stairs(app, rank);
        if (!on_stairs && own != land_level) return 0;
        if (land_level == kNoFloor && is_stairs(app, rank)) return 0;
        if (land_level < kNoFloor)
            rank = rank_after_shape_test(app, rank, {corner, start, at}, to, cell);
        if (below && land_level < land) rank = 0;
        if (!is_passable(app, rank)) return 0;
        no_floor = no_floor || land_level == kNoFloor;
    }
    return no_floor ? 2 : 1;
}

}  // namespace seirinki
