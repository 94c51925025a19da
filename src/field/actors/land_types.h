#pragma once

namespace seirinki {
struct GameLib;

// A land rank is a number for the land in a cell, which determines who can pass the cell.
// `rank_tiles` numbers the tiles of a sheet by kind of land, such as ground, sea or walls, so all
// ranks of one kind are consecutive. For each kind, `atrWlkSta` holds the first rank, `atrWlkCnt`
// the number of ranks, and `atrWlk` the last rank, which is called the bound of this kind (see
// `rank_bound`).
//
// The values of `Land` are the kinds. The ranks aren't in the order of these values: see `kOrder`
// in field/map/tile_ranks.cpp.

enum Land : int {
    kGround = 0,
    kPassable = 1,  ///< ranks below its bound can be walked on
    kSea = 3,
    kSlipperyGround = 5,  ///< slippery ground: from the sea's bound + 1 to its own bound
    kOrdinaryGround =
        7,  ///< ordinary ground: from the slippery ground's bound + 1 to its own bound
    kFirstEdgeWall =
        8,  ///< first of four kinds: a wall at the top, bottom, left or right of the cell
    kLastEdgeWall = 11,     ///< last of these four kinds
    kFirstCornerWall = 12,  ///< walls along two sides
    kLastCornerWall = 15,
    kFirstQuarterWall = 16,  ///< a piece of wall in one corner of the cell
    kLastQuarterWall = 19,
    kWall = 20,
    kWater = 21,          ///< water for ships: from its own bound to the sea's bound
    kUnshapedBound = 22,  ///< ranks above this bound have a shape (walls that fill part of a cell)
    kStairs = 23,
    kBaseLayerOnly = 24,  ///< ignored on the upper layers: the base layer is used
    kSeeThrough = 33      ///< ignored on an upper layer: the layer below it is used
};

/// Added to a land rank if a character or a warp blocks the cell, and not the land itself.
inline constexpr int kObstacleFlag = 0x2000;

/// Height level of cells without a floor.
inline constexpr int kNoFloor = 15;

/// Returns the bound of a kind of land: its highest land rank, or the one after it for ground and
/// stairs.
int rank_bound(const GameLib& app, int land);
bool is_passable(const GameLib& app, int rank);
/// Whether a step is blocked. `rank` is the result of the step's collision test (`mov_hit_chk`).
bool is_blocked(const GameLib& app, int rank);

/// Returns a land rank that is always passable.
int move_ok_hit_get(const GameLib& app);

/// Whether `rank` is the land rank of a hole or of deep water. Characters can step into it, and
/// fall.
bool is_hole(const GameLib& app, int rank);

/// Whether `rank` is the land rank of stairs. Also returns true if the cell that was looked up last
/// has stairs on its base layer.
bool toti_kaidan_chk(const GameLib& app, int rank);
/// Whether a cell has stairs or is the landing directly above them.
bool IsTotiKaidan(GameLib& app, int rank, int num, int mx, int my);
/// Whether `rank` is the land rank of a wall that fills only part of its cell.
bool isMapAtrHalf(const GameLib& app, int rank);
bool isMapAtrIgnore(const GameLib& app, int rank);
/// Returns the shape, from 0 to 11, of a wall that fills part of its cell, or -1 if `rank` is other
/// land.
int map_hit_grp_chk(const GameLib& app, int rank);
/// For a wall that fills part of its cell, returns the land rank of the wall with the opposite
/// shape. Ships use this, because they are blocked by the land in the cell, not by the water.
int map_toti_hanten(const GameLib& app, int rank);

/// Returns the land rank (the kind of land) of a cell, computed from all its layers. Also stores
/// the base layer's rank in `map_hit_base`, and in `map_hit_umi` whether the cell is sea.
int map_data_get(GameLib& app, int mx, int my);
/// Returns the land rank from the layers above the base layer, or -1 if none of them counts.
int getMapExDataHit(const GameLib& app, int mx, int my);
/// Returns the pattern from the layers above the base layer: that of the upper layer, or that of
/// the lower layer if it is in the range from `first` to `last`.
int getMapExData(const GameLib& app, int mx, int my, int first, int last);

/// Returns the land rank of a cell for a character. If the player is in a ship or airship, the rank
/// shows where that vehicle can go, unless `on_foot` is set. If `height` isn't -1, cells on other
/// levels count as walls, unless stairs lead there.
int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height);

/// Returns the height level of a cell, or -1 outside the map. At a crossing, returns the lower
/// level, unless `height` is -1 or the upper level.
int map_dat_height_get(const GameLib& app, int mx, int my, int height);

/// Returns whether a cell can be walked on: 0 = yes, 1 = blocked on foot, 2 = no floor.
int spc_land_hit_chk(GameLib& app, int mx, int my);

// Not called yet: the function below.

/// Returns the level on which the player walks below a crossing.
int get_ply_height(const GameLib& app);

}  // namespace seirinki
