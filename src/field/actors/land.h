#pragma once

namespace seirinki {
struct GameLib;

// Each cell has a rank that determines who can pass it. The tile sheets number their patterns by
// kind of land. So each kind is a range of ranks, and comparing ranks distinguishes the kinds.
// `atrWlk` holds the bound of a kind, which is its highest rank, `atrWlkCnt` the number of its
// patterns, `atrWlkSta` its first rank.

enum Land : int {
    kGround = 0,
    kPassable = 1,  ///< ranks below its bound can be walked on
    kSea = 3,
    kCounter = 5,  ///< ranks above the sea's bound, up to this one: counters, also slippery ground
    kMark = 7,     ///< ranks above the counters' bound, up to this one: marked spots
    kHedge = 8,    ///< first of four kinds: a wall at the top, bottom, left or right of the cell
    kHedges = 11,  ///< last of these four kinds
    kCorner = 12,  ///< walls along two sides
    kCorners = 15,
    kBlock = 16,  ///< a piece of wall in one corner of the cell
    kBlocks = 19,
    kWall = 20,
    kWater = 21,      ///< ships can go on ranks from this bound up to the sea's
    kShipBound = 22,  ///< ranks above this bound have a shape (walls that fill part of a cell)
    kStairs = 23,
    kNoCover = 24,    ///< ignored on the upper layers: the base layer is used
    kSeeThrough = 33  ///< ignored on an upper layer: the layer below it is used
};

/// Added to a rank if a character or a warp is in the way, rather than the land.
inline constexpr int kSomebody = 0x2000;

/// Height level of cells without a floor.
inline constexpr int kNoFloor = 15;

/// Returns the bound of a kind of land.
int bound(const GameLib& app, int land);
bool passable(const GameLib& app, int rank);
/// Whether a step is blocked. `rank` is the result of the step's collision test (`mov_hit_chk`).
bool blocked(const GameLib& app, int rank);

/// Returns a rank that is always passable.
int move_ok_hit_get(const GameLib& app);

/// Whether a rank is a hole or deep water. Characters can step into it, and fall.
bool is_hole(const GameLib& app, int rank);

/// Whether a rank is stairs. Also returns true if the cell that was looked up last has stairs on
/// its base layer.
bool toti_kaidan_chk(const GameLib& app, int rank);
/// Whether a cell has stairs or is the landing directly above them.
bool IsTotiKaidan(GameLib& app, int rank, int num, int mx, int my);
/// Whether a rank is a wall that fills only part of its cell.
bool isMapAtrHalf(const GameLib& app, int rank);
bool isMapAtrIgnore(const GameLib& app, int rank);
/// Returns the shape of a wall that fills part of its cell, from 0 to 11, or -1 for other ranks.
int map_hit_grp_chk(const GameLib& app, int rank);
/// Returns the opposite shape of such a wall, because a ship is blocked by the land in the cell,
/// not by the water.
int map_toti_hanten(const GameLib& app, int rank);

/// Returns the rank of a cell, computed from all its layers. Also stores the base layer's rank in
/// `map_hit_base`, and in `map_hit_umi` whether the cell is sea.
int map_data_get(GameLib& app, int mx, int my);
/// Returns the rank from the layers above the base layer, or -1 if none of them counts.
int getMapExDataHit(const GameLib& app, int mx, int my);
/// Returns the pattern from the layers above the base layer: that of the upper layer, or that of
/// the lower layer if it is in the range from `first` to `last`.
int getMapExData(const GameLib& app, int mx, int my, int first, int last);

/// Returns the rank of a cell for a character. If the player is in a ship or airship, the rank
/// shows where that vehicle can go, unless `on_foot` is set. If `height` isn't -1, cells on other
/// levels count as walls.
int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height);

/// Returns the height level of a cell, or -1 outside the map. At a crossing, returns the lower
/// level, unless `height` is -1 or the upper level.
int map_dat_height_get(const GameLib& app, int mx, int my, int height);

/// Returns whether a cell can be walked on: 0 = yes, 1 = blocked on foot, 2 = no floor.
int spc_land_hit_chk(GameLib& app, int mx, int my);

// Not called yet.

/// Returns the level on which the player walks below a crossing.
int get_ply_height(const GameLib& app);

}  // namespace seirinki
