#include <array>
#include <cstdlib>

#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/partial_walls.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kMaxClimb = 13;

PixelPosition cell_of(PixelPosition at) { return {at.x / kCellSize, at.y / kCellSize}; }
PixelPosition cell_origin(PixelPosition cell) { return {cell.x * kCellSize, cell.y * kCellSize}; }

int terrain_at(GameLib& app, int num, PixelPosition cell) {
    return map_hit_get(app, num, cell.x, cell.y);
}

int level_at(const GameLib& app, PixelPosition cell) {
    return map_dat_height_get(app, cell.x, cell.y);
}

bool is_stairs(const GameLib& app, int terrain) { return terrain < terrain_bound(app, kStairs); }

/// Returns `terrain`, or 0 if `terrain` is a wall that fills only part of its cell and doesn't
/// block the move.
int terrain_after_shape_test(const GameLib& app, int terrain, const CornerMove& move,
                             const PixelRect& body, PixelPosition cell) {
    if (terrain <= terrain_bound(app, kUnshapedTerrain) ||
        terrain > terrain_bound(app, kLastPartialWall))
        return terrain;
    const PixelPosition at = cell_origin(cell);
    const auto blocking_terrain = [&] {
        if (terrain <= terrain_bound(app, kRightWall) && app.atrCnt_hedge_hit > 0)
            return hedge_hit_chk(app, terrain, move, at);
        if (terrain <= terrain_bound(app, kBottomRightWall) && app.atrCnt_L_hit > 0)
            return L_hit_chk(app, terrain, move, at);
        return app.atrCnt_blk_hit > 0 ? blk_hit_chk(app, terrain, body, at) : terrain;
    };
    return std::max(0, blocking_terrain());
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
        int terrain = 0;
        for (const int corner : GDAT::move_point_tbl[facing]) {
            Corner& current = corners[count];
            ++count;
            current.index = corner;
            terrain = check_corner(current);
            if (is_blocked(app, terrain)) return terrain;
        }
        for (int i = 1; i < count; ++i) {
            const bool on_stairs =
                is_stairs(app, corners[0].terrain) || is_stairs(app, corners[i].terrain);
            // The body is between two levels: the step is possible, and the corners keep their
            // levels.
            if (!on_stairs && corners[0].level != corners[i].level) return move_ok_hit_get(app);
        }
        if (test == CollisionTest::check_only) return terrain;
        for (int i = 0; i < count; ++i) {
            app.gchr_height[num][corners[i].index] = static_cast<std::int8_t>(corners[i].level);
        }
        return terrain;
    }

  private:
    struct Corner {
        int index = 0, terrain = 0, level = 0;
    };

    int wall_terrain() const { return terrain_bound(app, kPassable); }
    bool is_diagonal_step() const { return is_diagonal(facing); }
    bool is_below_crossing() const { return app.sys->m_IsMultiLevelCrossing; }
    /// Prevents a character that is blocked here from sliding along the obstacle, unless it walks
    /// diagonally.
    void prevent_straight_slide() { app.sys->m_IsLockNuruMoveCheck = true; }

    /// Returns the terrain of what is in the way of a corner, or passable terrain. Also sets the
    /// terrain and the level that the corner reaches.
    int check_corner(Corner& corner) {
        const PixelPosition at = to.corner(corner.index), start = from.corner(corner.index);
        const PixelPosition cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return wall_terrain();
        int terrain = corner.terrain = terrain_at(app, num, cell);
        const int land_level = level_at(app, cell);
        const bool flies = num == app.plyIdx && in_airship(app);
        if (flies && land_level == kNoFloor) {
            prevent_straight_slide();
            return wall_terrain();
        }
        corner.level = flies ? land_level : corner_level(corner.index, cell);
        if (corner.level != land_level && app.gchr_move_type[num] != movement::turns_around) {
            const PixelPosition start_cell = cell_of(start);
            terrain = corner.level > land_level
                          ? step_down(corner, terrain, cell, land_level, start_cell)
                          : step_up(corner, terrain, cell, land_level, start_cell);
            if (terrain & kObstacleFlag) return terrain;
        }
        return terrain_after_obstacle_tests(corner, terrain, {corner.index, start, at});
    }

    /// Tests what is on the land that a corner has reached: a wall that fills a part of the cell, a
    /// character or a warp.
    int terrain_after_obstacle_tests(const Corner& corner, int terrain, const CornerMove& move) {
        const PixelPosition cell = cell_of(move.to);
        // Blocks can't be pushed onto stairs, which may also be in the base layer (`map_hit_base`).
        const bool is_push_block = app.gchr_char_type[num] == character_type::push_block;
        if (is_push_block && (is_stairs(app, terrain) || is_stairs(app, app.map_hit_base)))
            return terrain | kObstacleFlag;
        const bool passes_below_bridge =
            !is_passable(app, terrain) && CanMoveHeightUnderMLC(app, corner.level, cell.x, cell.y);
        if (passes_below_bridge) terrain = move_ok_hit_get(app);
        terrain = terrain_after_shape_test(app, terrain, move, to, cell);
        return is_blocked(app, terrain) ? terrain_at_wall(terrain)
                                        : terrain_with_obstacle(move.to, terrain);
    }

    int corner_level(int corner, PixelPosition cell) const {
        if (is_below_crossing()) return app.sys->m_HeiMultiLevelCrossing;
        const bool climbs_down =
            (facing == facing::down_left || facing == facing::down_right) && is_between_levels;
        if (IsOnMLCData(app, cell.x, cell.y) || climbs_down) return GetGchrHeightLow(app, num);
        return app.gchr_height[num][corner];
    }

    // The next functions test whether a corner can reach land on another level. They return the
    // terrain of that land, or of a wall.

    int step_down(Corner& corner, int terrain, PixelPosition cell, int land_level,
                  PixelPosition start_cell) {
        if (corner.level - land_level > kMaxClimb) return wall_terrain();
        if (IsOnMLCData(app, start_cell.x, start_cell.y)) {
            prevent_straight_slide();
            return wall_terrain();
        }
        return climb_stairs(corner, terrain, cell, land_level);
    }

    int step_up(Corner& corner, int terrain, PixelPosition cell, int land_level,
                PixelPosition start_cell) {
        corner.terrain = terrain_at(app, num, start_cell);
        const bool is_crossing = IsOnMLCData(app, cell.x, cell.y);
        if (is_crossing && is_below_crossing()) return terrain;
        if (is_crossing) return enter_below_crossing(corner, terrain, land_level);
        if (land_level - corner.level > kMaxClimb) return wall_terrain();
        // A character can't climb a ledge diagonally, but it may still be able to move along the
        // ledge.
        if (is_diagonal_step() && !app.sys->m_IsOnStairs && !is_below_crossing())
            return terrain | kObstacleFlag;
        return climb_stairs(corner, terrain, cell, land_level);
    }

    int climb_stairs(Corner& corner, int terrain, PixelPosition cell, int land_level) {
        if (is_below_crossing() || !IsTotiKaidan(app, corner.terrain, num, cell.x, cell.y))
            return wall_terrain();
        corner.level = land_level;
        return terrain;
    }

    /// Lets the player walk into the passage below a bridge, without changing its level.
    int enter_below_crossing(const Corner& corner, int terrain, int land_level) {
        if (num != app.plyIdx) return terrain;
        if (is_diagonal_step() && land_level == kNoFloor) return wall_terrain();
        enter_crossing(app, corner.level);
        if (!is_diagonal_step() || (!is_between_levels && !app.sys->m_IsOnStairs)) return terrain;
        gchr_hig_set(app, num, corner.level);
        return wall_terrain();
    }

    /// Returns the terrain for a corner that is blocked by a wall. If the other corner touches a
    /// character or a warp, that is the obstacle instead, so the result has `kObstacleFlag`.
    int terrain_at_wall(int terrain) {
        const bool is_first_corner = count == 1 && !is_diagonal_step();
        if (!is_first_corner || (terrain & kObstacleFlag) ||
            app.gchr_char_type[num] != character_type::person)
            return terrain;
        const PixelPosition other = to.corner(GDAT::move_point_tbl[facing][1]);
        if (chr_hit_chk_sub(app, num, other, {.same_level_only = is_below_crossing()}) > 0)
            return kObstacleFlag;
        return is_blocked_by_warp(app, num, other.x, other.y) ? terrain | kObstacleFlag : terrain;
    }

    int terrain_with_obstacle(PixelPosition at, int terrain) {
        const int other = chr_hit_chk_sub(
            app, num, at,
            {.same_level_only = is_below_crossing(), .flat_blocks_townspeople = true});
        if (other < 0)
            return is_blocked_by_warp(app, num, at.x, at.y) ? terrain | kObstacleFlag : terrain;
        if (num == app.plyIdx && app.gchr_char_type[other] == character_type::townsperson) {
            app.ply_hit_mst = 1;
        }
        return terrain | kObstacleFlag;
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
int sliding_level(GameLib& app, int num, int corner, int terrain, PixelPosition cell,
                  int land_level, int facing) {
    const int level = app.gchr_height[num][corner];
    const bool is_vertical = facing == facing::up || facing == facing::down;
    if (!is_diagonal(app.gchr_move_muki[num]) || !is_vertical) return level;
    if (IsTotiKaidan(app, terrain, num, cell.x, cell.y)) {
        const bool can_reach_land = std::abs(level - land_level) <= 1;  // stairs lead up one level
        return can_reach_land ? land_level : level;
    }
    const bool is_between_levels = IsGchrHeightStep(app, num);
    if (!is_between_levels) return level;
    const int lower_level = GetGchrHeightLow(app, num), upper_level = lower_level + 1;
    return facing == facing::up ? upper_level : lower_level;
}

}  // namespace

int mov_hit_chk(GameLib& app, int num, int x, int y, int facing, CollisionTest test) {
    if (app.gchr_move_type[num] == movement::floor || !is_facing(facing)) return 0;
    return StepTest(app, num, x, y, facing).run(test);
}

bool land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing) {
    const PixelRect to = body_at(app, num, x, y), from = body(app, num);
    for (const int corner : GDAT::move_point_tbl2[straight_facing(app.gchr_move_muki[num])]) {
        const PixelPosition at = to.corner(corner), start = from.corner(corner), cell = cell_of(at);
        if (at.x < 0 || at.y < 0 || map_over_chk(app, num, cell.x, cell.y)) return false;
        const int start_terrain = terrain_at(app, num, cell_of(start));
        int terrain = terrain_at(app, num, cell);
        const int cell_level = level_at(app, cell);  // at a crossing, the level of the bridge
        const bool is_under_bridge = num == app.plyIdx && app.sys->m_IsMultiLevelCrossing &&
                                     IsOnMLCData(app, cell.x, cell.y);
        const int land_level = is_under_bridge ? app.sys->m_HeiMultiLevelCrossing : cell_level;
        const int own_level =
            sliding_level(app, num, corner, terrain, cell, land_level, slide_facing);
        const bool on_stairs = is_stairs(app, start_terrain) || is_stairs(app, terrain);
        if (!on_stairs && own_level != land_level) return false;
        if (land_level == kNoFloor && is_stairs(app, terrain)) return false;
        if (land_level < kNoFloor)
            terrain = terrain_after_shape_test(app, terrain, {corner, start, at}, to, cell);
        const bool is_below_cell = is_under_bridge && land_level < cell_level;
        if (is_below_cell) terrain = 0;  // what is on the bridge doesn't block the way
        if (!is_passable(app, terrain)) return false;
    }
    return true;
}

}  // namespace seirinki
