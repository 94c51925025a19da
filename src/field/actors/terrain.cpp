/*
 * Answers what a character finds at a cell of the map: open ground, a wall, a hole, stairs or
 * another height level. A lookup starts in map_data_get, which merges the base layer with the two
 * layers above it, and map_hit_get then adapts the result to fixed floors, the player's vehicle
 * and the character's level. Terrains are compared with the ranges of their kinds in atrWlkSta,
 * atrWlkCnt and atrWlk. map_data_get also leaves map_hit_base and map_hit_umi behind for the ship
 * and stairs tests, so these tests refer to the cell that was looked up last.
 */
#include "field/actors/terrain.h"

#include <algorithm>

#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool is_on_map(const GameLib& app, int mx, int my) {
    return mx >= 0 && my >= 0 && mx < app.map_size_x && my < app.map_size_y;
}

// The first blocking terrain itself doesn't count as sea, as map_data_get also returns it for
// cells outside the map. If sea has the terrains 10 to 20 and 15 is the first that blocks, 16 to
// 20 are sea here, and 10 to 14 are holes for is_hole.
bool is_sea(const GameLib& app, int terrain) {
    return app.atrWlkCnt[kSea] > 0 && terrain > terrain_bound(app, kPassable) &&
           terrain <= terrain_bound(app, kSea);
}

bool is_base_layer_only(const GameLib& app, int terrain) {
    const int last = terrain_bound(app, kBaseLayerOnly), count = app.atrWlkCnt[kBaseLayerOnly];
    return count > 0 && terrain > last - count && terrain <= last;
}

// Swaps land and water: water becomes passable, and walkable land becomes the first blocking
// terrain. Reads map_hit_umi, so the cell must be the one that map_data_get looked up last.
int terrain_for_ship(const GameLib& app, int terrain) {
    const int first_blocking = terrain_bound(app, kPassable);
    if (terrain >= terrain_bound(app, kWater) && terrain <= terrain_bound(app, kSea))
        return move_ok_hit_get(app);
    // A partial wall in a sea cell leaves water beside the land, so the ship gets the opposite
    // shape.
    if (app.map_hit_umi && terrain > terrain_bound(app, kSea) &&
        terrain <= terrain_bound(app, kLastPartialWall)) {
        return map_toti_hanten(app, terrain);
    }
    const bool is_walkable = terrain < first_blocking;
    return is_walkable || !app.map_hit_umi ? first_blocking : terrain;
}

// In an airship, every cell becomes passable, even one outside the map. The terrain stays as it is
// on foot, without a ride, or while ship_chk_cancel is set.
int terrain_for_player(const GameLib& app, int terrain, bool on_foot) {
    if (on_foot || current_ride(app) == Ride::none || app.ship_chk_cancel) return terrain;
    return in_airship(app) ? move_ok_hit_get(app) : terrain_for_ship(app, terrain);
}

/// Returns the terrain of a floor that covers a hole. This is the highest passable terrain or, if
/// that is a hole itself, the one just below the terrains of holes.
int floor_terrain(const GameLib& app) {
    const int last = move_ok_hit_get(app);
    return is_hole(app, last) ? std::max(0, app.atrWlkSta[kSea] - 1) : last;
}

enum : int { kFromRight = 1, kFromLeft = 2, kFromAbove = 4, kFromBelow = 8 };

/// Returns the terrain of the wall between a cell on another level and its neighbours on the
/// character's level. `neighbours` is a bit mask of these neighbours.
int wall_at_level_change(const GameLib& app, int neighbours) {
    const auto wall_kind = [&] {
        switch (neighbours) {
            case kFromAbove:
                return kTopWall;
            case kFromBelow:
                return kBottomWall;
            case kFromLeft:
                return kLeftWall;
            case kFromRight:
                return kRightWall;
            case kFromAbove | kFromLeft:
                return kTopLeftWall;
            case kFromAbove | kFromRight:
                return kTopRightWall;
            case kFromBelow | kFromLeft:
                return kBottomLeftWall;
            case kFromBelow | kFromRight:
                return kBottomRightWall;
            // Neighbours on opposite sides, or on three or four sides, match no wall shape, so the
            // whole cell blocks.
            default:
                return kPassable;
        }
    };
    const TerrainKind kind = wall_kind();
    // A sheet may have no wall of this shape. The first blocking terrain then closes the whole
    // cell.
    return terrain_bound(app, app.atrWlkCnt[kind] > 0 ? kind : kPassable);
}

/// Returns the terrain of a passable cell on another level: passable next to stairs, else a wall on
/// the sides where the level changes.
int terrain_across_levels(GameLib& app, int terrain, int mx, int my, int height) {
    struct Neighbour {
        int x, y, side;
    };
    int sides_on_level = 0;  // the neighbours on the character's level
    bool is_beside_stairs = false;
    for (const auto& [x, y, side] : {Neighbour{mx - 1, my, kFromLeft},
                                     {mx + 1, my, kFromRight},
                                     {mx, my - 1, kFromAbove},
                                     {mx, my + 1, kFromBelow}}) {
        // At a crossing, the height lookup returns the lower level unless the upper one is asked
        // for, so the neighbour matches if either of its levels is the character's.
        if (map_dat_height_get(app, x, y, height) == height) sides_on_level |= side;
        // Stairs only count if this neighbour or an earlier one is on the character's level.
        const bool has_stairs = toti_kaidan_chk(app, map_data_get(app, x, y));
        // The order of the neighbours matters: with stairs on the left and only the right
        // neighbour on the character's level, the stairs don't count. Each map_data_get call here
        // also overwrites map_hit_base and map_hit_umi, which describe the cell below (mx, my)
        // after the loop.
        if (sides_on_level != 0 && has_stairs) is_beside_stairs = true;
    }
    if (sides_on_level == 0 || is_beside_stairs) return terrain;
    return wall_at_level_change(app, sides_on_level);
}

}  // namespace

int terrain_bound(const GameLib& app, int kind) { return app.atrWlk[kind]; }
bool is_passable(const GameLib& app, int terrain) {
    return terrain < terrain_bound(app, kPassable);
}
bool is_blocked(const GameLib& app, int terrain) {
    return (terrain & kObstacleFlag) || !is_passable(app, terrain);
}
// Holes are the part of the sea's range that lies below the first blocking terrain, which is why
// characters can enter them.
bool is_hole(const GameLib& app, int terrain) {
    return app.atrWlkCnt[kSea] > 0 && is_passable(app, terrain) && terrain >= app.atrWlkSta[kSea] &&
           terrain <= terrain_bound(app, kSea);
}
bool is_slippery(const GameLib& app, int terrain) {
    return terrain > terrain_bound(app, kSea) && terrain <= terrain_bound(app, kSlipperyGround);
}

int move_ok_hit_get(const GameLib& app) { return std::max(0, terrain_bound(app, kPassable) - 1); }

// The end of the stairs' range is exclusive. Because map_hit_base is tested too, call this
// directly after looking up the cell that `terrain` belongs to.
bool toti_kaidan_chk(const GameLib& app, int terrain) {
    const auto is_stairs_terrain = [&](int tested) {
        return tested >= app.atrWlkStiStart && tested < terrain_bound(app, kStairs);
    };
    return is_stairs_terrain(terrain) || is_stairs_terrain(app.map_hit_base);
}

bool IsTotiKaidan(GameLib& app, int terrain, int num, int mx, int my) {
    // This test has to come first, because map_hit_get below replaces map_hit_base with that of
    // another cell.
    if (toti_kaidan_chk(app, terrain)) return true;
    if (!toti_kaidan_chk(app, map_hit_get(app, num, mx, my + 1))) return false;
    const int stairs_level = map_dat_height_get(app, mx, my + 1);
    // A landing is exactly one level above its stairs: with stairs on level 2, the cell above them
    // must be on level 3.
    return map_dat_height_get(app, mx, my) == stairs_level + 1;
}

bool isMapAtrHalf(const GameLib& app, int terrain) {
    for (int kind = kFirstPartialWall; kind <= kLastPartialWall; ++kind) {
        const int first = app.atrWlkSta[kind];
        if (terrain >= first && terrain < first + app.atrWlkCnt[kind]) return true;
    }
    return false;
}

bool isMapAtrIgnore(const GameLib& app, int terrain) {
    const int first = app.atrWlkSta[kSeeThrough];
    return terrain >= first && terrain < first + app.atrWlkCnt[kSeeThrough];
}

// Takes the first kind whose last terrain isn't below `terrain`, which relies on the partial walls
// being numbered in the order of their kinds. If top walls end at 30 and bottom walls at 33,
// terrain 32 gives shape 1. Kinds without terrains are skipped, since their bounds mean nothing.
int map_hit_grp_chk(const GameLib& app, int terrain) {
    if (terrain <= terrain_bound(app, kUnshapedTerrain)) return -1;
    for (int kind = kFirstPartialWall; kind <= kLastPartialWall; ++kind) {
        if (terrain <= terrain_bound(app, kind) && app.atrWlkCnt[kind] > 0)
            return kind - kFirstPartialWall;
    }
    return -1;
}

int map_toti_hanten(const GameLib& app, int terrain) {
    struct OppositeKind {
        int kind, opposite;
    };
    constexpr OppositeKind opposites[] = {{kUnshapedTerrain, kPassable},
                                          {kTopWall, kBottomWall},
                                          {kBottomWall, kTopWall},
                                          {kLeftWall, kRightWall},
                                          {kRightWall, kLeftWall},
                                          {kTopLeftWall, kBottomRightQuarter},
                                          {kTopRightWall, kBottomLeftQuarter},
                                          {kBottomLeftWall, kTopRightQuarter},
                                          {kBottomRightWall, kTopLeftQuarter},
                                          {kTopLeftQuarter, kBottomRightWall},
                                          {kTopRightQuarter, kBottomLeftWall},
                                          {kBottomLeftQuarter, kTopRightWall},
                                          {kBottomRightQuarter, kTopLeftWall}};
    // The first entry whose bound reaches `terrain` wins, so the table must stay in ascending
    // order of terrains. Its first entry turns everything up to the unshaped terrains into a full
    // block.
    for (const OppositeKind entry : opposites) {
        if (app.atrWlkCnt[entry.kind] > 0 && terrain <= terrain_bound(app, entry.kind)) {
            return terrain_bound(app, entry.opposite);
        }
    }
    return terrain;
}

int map_data_get(GameLib& app, int mx, int my) {
    if (!is_on_map(app, mx, my)) {
        // Both fields are set here as well, or the ship and stairs tests would use those of an
        // earlier cell.
        app.map_hit_umi = 0;
        return app.map_hit_base = terrain_bound(app, kPassable);
    }
    const int base = app.map_data[mx][my] & kTerrainBits;
    int upper_terrain = getMapExDataHit(app, mx, my);
    if (is_base_layer_only(app, upper_terrain)) upper_terrain = -1;
    app.map_hit_base = base;
    app.map_hit_umi = is_sea(app, base) || is_sea(app, upper_terrain);
    if (upper_terrain < 0) return base;
    // Over sea or passable ground, the upper layers decide, even if they block. Over blocking
    // land, they count only if they are passable, as a bridge would be, or a partial wall; a full
    // wall there leaves the base terrain in place.
    if (app.map_hit_umi || is_passable(app, base)) return upper_terrain;
    return is_passable(app, upper_terrain) || isMapAtrHalf(app, upper_terrain) ? upper_terrain
                                                                               : base;
}

// A layer is empty if its pattern is -1, whatever its terrain says. A see-through terrain on the
// upper layer leads to the lower one, and one on the lower layer gives -1.
int getMapExDataHit(const GameLib& app, int mx, int my) {
    const int upper = app.map_ex_data2_hit[mx][my] & kTerrainBits;
    if (app.map_ex_data2[mx][my] != -1 && !isMapAtrIgnore(app, upper)) return upper;
    const int lower = app.map_ex_data_hit[mx][my] & kTerrainBits;
    return app.map_ex_data[mx][my] == -1 || isMapAtrIgnore(app, lower) ? -1 : lower;
}

int getMapExData(const GameLib& app, int mx, int my, int first, int last) {
    const int lower = app.map_ex_data[mx][my], upper = app.map_ex_data2[mx][my];
    if (upper == -1) return lower;
    const bool has_range = first != -1;
    // If `last` is less than `first`, the range consists of `first` alone: 50 and 0 select just
    // pattern 50.
    const bool is_in_range = lower >= first && lower <= std::max(first, last);
    return lower != -1 && has_range && is_in_range ? lower : upper;
}

int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height) {
    int terrain = map_data_get(app, mx, my);
    // The floor must replace the hole before the vehicle and level checks, so that they see the
    // covered cell.
    if (kotei_flo_chk(app, mx, my)) terrain = floor_terrain(app);
    if (num == app.plyIdx) terrain = terrain_for_player(app, terrain, on_foot);
    // Levels matter just for cells that could be entered. Stairs connect levels, so they stay open
    // from each of them.
    if (height == kAnyLevel || !is_passable(app, terrain) || toti_kaidan_chk(app, terrain))
        return terrain;
    if (map_dat_height_get(app, mx, my, height) == height) return terrain;
    return terrain_across_levels(app, terrain, mx, my, height);
}

int map_dat_height_get(const GameLib& app, int mx, int my, int height) {
    if (!is_on_map(app, mx, my)) return -1;
    constexpr int kLevelMask = 0xf;
    const int level = app.map_dat_height[mx][my] & kLevelMask;
    const int lower_level = app.map_dat_heightMLC[mx][my];
    const bool is_crossing = lower_level != kNoCrossing;
    // At a crossing with level 3 above and 1 below, `height` 3 or kAnyLevel gives 3, and any other
    // height gives 1, even 2. Callers therefore compare the result with the height they asked for.
    const bool wants_lower_level = height != kAnyLevel && height != level;
    return is_crossing && wants_lower_level ? lower_level : level;
}

int get_ply_height(const GameLib& app) { return get(app, saved::crossing_level); }

int spc_land_hit_chk(GameLib& app, int mx, int my) {
    constexpr int kOpen = 0, kBlockedOnFoot = 1, kWithoutFloor = 2;
    // A missing floor takes precedence over the terrain, which may well be passable there.
    if (map_dat_height_get(app, mx, my) == kNoFloor) return kWithoutFloor;
    return is_passable(app, terrain_on_foot(app, 0, mx, my)) ? kOpen : kBlockedOnFoot;
}

}  // namespace seirinki
