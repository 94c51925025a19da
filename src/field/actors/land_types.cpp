/*
 * Works out the land rank and height level of map cells, and sorts ranks into kinds by comparing
 * them with the `atrWlk` tables. `map_hit_get` is the full lookup: `map_data_get` merges the
 * layers, then a floor over a hole, the player's vehicle and a difference in level may each
 * replace the rank. `map_data_get` also leaves the base rank and the sea flag of its cell in
 * `app`, where the stairs and ship tests read them, so those tests must follow the lookup of their
 * own cell.
 */
#include "field/actors/land_types.h"

#include <algorithm>

#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRankBits = 0xfff;

bool is_on_map(const GameLib& app, int mx, int my) {
    return mx >= 0 && my >= 0 && mx < app.map_size_x && my < app.map_size_y;
}

bool is_sea(const GameLib& app, int rank) {
    return app.atrWlkCnt[kSea] > 0 && rank > rank_bound(app, kPassable) &&
           rank <= rank_bound(app, kSea);
}

bool is_base_layer_only(const GameLib& app, int rank) {
    const int last = rank_bound(app, kBaseLayerOnly), count = app.atrWlkCnt[kBaseLayerOnly];
    // With bound 50 and a count of 3, these are ranks 48 to 50.
    return count > 0 && rank > last - count && rank <= last;
}

int rank_for_ship(const GameLib& app, int rank) {
    const int pass = rank_bound(app, kPassable);
    if (rank >= rank_bound(app, kWater) && rank <= rank_bound(app, kSea))
        return move_ok_hit_get(app);
    // In a sea cell a partial wall is turned round, because the ship is stopped by the land part
    // and not by the water.
    if (app.map_hit_umi && rank > rank_bound(app, kSea) &&
        rank <= rank_bound(app, kLastQuarterWall)) {
        return map_toti_hanten(app, rank);
    }
    // The bound itself is returned as a blocked rank, since `is_passable` only accepts ranks below
    // it. This keeps a ship off walkable land.
    if (rank < pass || (rank > pass && !app.map_hit_umi)) return pass;
    return rank;
}

int rank_for_player(const GameLib& app, int rank, bool on_foot) {
    if (on_foot || current_ride(app) == Ride::none || app.ship_chk_cancel) return rank;
    return in_airship(app) ? move_ok_hit_get(app) : rank_for_ship(app, rank);
}

/// Returns a land rank (the kind of land, see land_types.h) for a floor that covers a hole. This is
/// the highest passable rank or, if that rank is a hole itself, the one just below the ranks of
/// holes.
int floor_rank(const GameLib& app) {
    // If the passable bound is 40 and holes start at 36, rank 39 is a hole, so the floor gets 35.
    const int last = move_ok_hit_get(app);
    return is_hole(app, last) ? std::max(0, app.atrWlkSta[kSea] - 1) : last;
}

/// A cell next to a cell that is on another level than the character. `level`: whether this
/// neighbour is on the character's level; `has_stairs`: whether it has stairs.
struct Neighbour {
    bool level, has_stairs;
};

Neighbour neighbour(GameLib& app, int mx, int my, int height) {
    const bool level = map_dat_height_get(app, mx, my, height) == height;
    return {level, toti_kaidan_chk(app, map_data_get(app, mx, my))};
}

/// Returns the land rank (the kind of land) of the wall between a cell on another level and its
/// neighbours on the character's level. `neighbours` is a bit mask of these neighbours.
int edge_of_level(const GameLib& app, int neighbours) {
    // Indexed by the mask of sides: 2 (left) gives kind 10, 6 (left and above) gives kind 12.
    // Opposite sides, or more than two, have no shape and give the passable bound, which blocks
    // the whole cell.
    constexpr int shapes[16] = {0, 11, 10, 0, 8, 13, 12, 0, 9, 15, 14, 0, 0, 0, 0, 0};
    const int shape = shapes[neighbours];
    return shape && app.atrWlkCnt[shape] > 0 ? rank_bound(app, shape) : rank_bound(app, kPassable);
}

/// Returns the land rank (the kind of land) of a passable cell on another level: passable next to
/// stairs, else a wall on the side where the level changes.
int rank_across_levels(GameLib& app, int rank, int mx, int my, int height) {
    // With no stairs around and only the left neighbour on the character's level, the mask is 2
    // and the result is a wall on the left. If none of the four is on that level and none has
    // stairs, the rank stays passable.
    constexpr int kFromRight = 1, kFromLeft = 2, kFromAbove = 4, kFromBelow = 8;
    const Neighbour left = neighbour(app, mx - 1, my, height);
    const Neighbour right = neighbour(app, mx + 1, my, height);
    const Neighbour above = neighbour(app, mx, my - 1, height);
    const Neighbour below = neighbour(app, mx, my + 1, height);

    // `plain`: one of the neighbours on the character's level has no stairs; `has_stairs`: one of
    // them has stairs.
    int mask = (left.level ? kFromLeft : 0);
    bool stairs = left.level && left.has_stairs, plain = false;
    // Stairs on the left settle the matter, so the other sides are then not added to the mask.
    if (!stairs && (left.level || right.level)) {
        if (right.level) mask |= kFromRight;
        plain = !right.has_stairs;
        stairs = right.has_stairs;
    }
    if ((!stairs && above.level) || plain) {
        if (!stairs && above.level) mask |= kFromAbove;
        plain = !above.has_stairs;
        stairs = stairs || above.has_stairs;
    }
    if (!stairs && below.level) mask |= kFromBelow;
    // Stairs below keep the cell open whatever level they are on.
    if (below.has_stairs || (!plain && (stairs || !below.level))) return rank;
    return edge_of_level(app, mask);
}

}  // namespace

int rank_bound(const GameLib& app, int land) { return app.atrWlk[land]; }
bool is_passable(const GameLib& app, int rank) { return rank < rank_bound(app, kPassable); }
bool is_blocked(const GameLib& app, int rank) {
    return (rank & kObstacleFlag) || !is_passable(app, rank);
}
// Sea ranks lie on both sides of the passable bound. With the first sea rank 36, passable bound 40
// and sea bound 50, ranks 36 to 39 are holes, while `is_sea` accepts 41 to 50.
bool is_hole(const GameLib& app, int rank) {
    return app.atrWlkCnt[kSea] > 0 && is_passable(app, rank) && rank >= app.atrWlkSta[kSea] &&
           rank <= rank_bound(app, kSea);
}
int move_ok_hit_get(const GameLib& app) { return std::max(0, rank_bound(app, kPassable) - 1); }

bool toti_kaidan_chk(const GameLib& app, int rank) {
    const auto stairs = [&](int r) {
        return r >= app.atrWlkStiStart && r < rank_bound(app, kStairs);
    };
    return stairs(rank) || stairs(app.map_hit_base);
}

bool IsTotiKaidan(GameLib& app, int rank, int num, int mx, int my) {
    // Must be tested first, because the lookup of the cell below replaces `map_hit_base`.
    if (toti_kaidan_chk(app, rank)) return true;
    if (!toti_kaidan_chk(app, map_hit_get(app, num, mx, my + 1, false, -1))) return false;
    // A landing is exactly one level above the stairs below it.
    return map_dat_height_get(app, mx, my + 1, -1) + 1 == map_dat_height_get(app, mx, my, -1);
}

bool isMapAtrHalf(const GameLib& app, int rank) {
    for (int kind = kFirstEdgeWall; kind <= kLastQuarterWall; ++kind) {
        const int first = app.atrWlkSta[kind];
        if (rank >= first && rank < first + app.atrWlkCnt[kind]) return true;
    }
    return false;
}

bool isMapAtrIgnore(const GameLib& app, int rank) {
    const int first = app.atrWlkSta[kSeeThrough];
    return rank >= first && rank < first + app.atrWlkCnt[kSeeThrough];
}

// Relies on bounds that rise with the kind: the first one that reaches the rank decides. Kinds
// without patterns are skipped.
int map_hit_grp_chk(const GameLib& app, int rank) {
    if (rank <= rank_bound(app, kUnshapedBound)) return -1;
    for (int kind = kFirstEdgeWall; kind <= kLastQuarterWall; ++kind) {
        if (rank <= rank_bound(app, kind) && app.atrWlkCnt[kind] > 0) return kind - kFirstEdgeWall;
    }
    return -1;
}

int map_toti_hanten(const GameLib& app, int rank) {
    struct Turn {
        int kind, other;
    };
    // The first match wins, so 22 has to lead: ranks up to its bound have no shape and become the
    // passable bound. After it, a wall at the top becomes one at the bottom, and a wall along two
    // sides becomes the piece in the opposite corner.
    constexpr Turn turns[] = {{22, 1},  {8, 9},   {9, 8},   {10, 11}, {11, 10}, {12, 19}, {13, 18},
                              {14, 17}, {15, 16}, {16, 15}, {17, 14}, {18, 13}, {19, 12}};
    for (const Turn turn : turns) {
        if (app.atrWlkCnt[turn.kind] > 0 && rank <= rank_bound(app, turn.kind)) {
            return rank_bound(app, turn.other);
        }
    }
    return rank;
}

int map_data_get(GameLib& app, int mx, int my) {
    if (!is_on_map(app, mx, my)) {
        app.map_hit_umi = 0;
        // Outside the map a cell is blocked, as the bound itself isn't passable.
        return app.map_hit_base = rank_bound(app, kPassable);
    }
    const int base = app.map_data[mx][my] & kRankBits;
    int cover = getMapExDataHit(app, mx, my);
    if (is_base_layer_only(app, cover)) cover = -1;
    app.map_hit_base = base;
    app.map_hit_umi = is_sea(app, base) || is_sea(app, cover);
    if (cover < 0) return base;
    if (app.map_hit_umi || is_passable(app, base)) return cover;
    // Over blocked land, an upper layer counts only if it opens the cell at least partly, as a
    // bridge would. A solid cover leaves the base rank.
    return is_passable(app, cover) || isMapAtrHalf(app, cover) ? cover : base;
}

// Doesn't check the cell against the map's size, so callers have to, as `map_data_get` does.
int getMapExDataHit(const GameLib& app, int mx, int my) {
    const int upper = app.map_ex_data2_hit[mx][my] & kRankBits;
    if (app.map_ex_data2[mx][my] != -1 && !isMapAtrIgnore(app, upper)) return upper;
    const int lower = app.map_ex_data_hit[mx][my] & kRankBits;
    return app.map_ex_data[mx][my] == -1 || isMapAtrIgnore(app, lower) ? -1 : lower;
}

int getMapExData(const GameLib& app, int mx, int my, int first, int last) {
    const int lower = app.map_ex_data[mx][my], upper = app.map_ex_data2[mx][my];
    if (upper == -1) return lower;
    if (lower == -1 || first == -1) return upper;
    // Unless `first` is below `last`, only the pattern `first` itself matches.
    const bool in_range = first < last ? lower >= first && lower <= last : lower == first;
    return in_range ? lower : upper;
}

int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height) {
    int rank = map_data_get(app, mx, my);
    if (kotei_flo_chk(app, mx, my)) rank = floor_rank(app);
    if (num == app.plyIdx) rank = rank_for_player(app, rank, on_foot);
    // Stairs connect levels, so they stay passable for a character on any level.
    if (height == -1 || !is_passable(app, rank) || toti_kaidan_chk(app, rank)) return rank;
    if (map_dat_height_get(app, mx, my, height) == height) return rank;
    // Looks up the four neighbours, so `map_hit_base` and `map_hit_umi` describe the cell below
    // afterwards.
    return rank_across_levels(app, rank, mx, my, height);
}

int map_dat_height_get(const GameLib& app, int mx, int my, int height) {
    if (!is_on_map(app, mx, my)) return -1;
    const int level = app.map_dat_height[mx][my] & 0xf, below = app.map_dat_heightMLC[mx][my];
    // At a crossing of levels 3 and 1, heights 3 and -1 give 3, and any other height gives 1.
    return height == -1 || height == level || below == kNoCrossing ? level : below;
}

int get_ply_height(const GameLib& app) { return get(app, saved::crossing_level); }

int spc_land_hit_chk(GameLib& app, int mx, int my) {
    // Tested first, so a cell without a floor gives 2 even if its rank is passable.
    if (map_dat_height_get(app, mx, my, -1) == kNoFloor) return 2;
    return is_passable(app, map_hit_get(app, 0, mx, my, true, -1)) ? 0 : 1;
}

}  // namespace seirinki
