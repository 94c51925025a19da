#pragma once

namespace seirinki {
struct GameLib;

// Each cell has a rank that says how it can be passed. The tile sheets number their patterns by
// kind of land, so each kind is a range of ranks, and comparisons tell the kinds apart. `atrWlk`
// holds the highest rank of a kind, `atrWlkCnt` how many patterns it has, `atrWlkSta` its first
// rank.

enum Land : int {
    kGround = 0,
    kPassable = 1,  ///< ranks below its bound can be walked on
    kSea = 3,
    kCounter = 5,  ///< ranks above the sea's up to this bound: counters, also slippery
    kMark = 7,     ///< ranks above the counters' up to this bound: marked spots
    kHedge = 8,    ///< the first of four: a wall at the top, bottom, left or right of the cell
    kHedges = 11,  ///< the last of these four
    kCorner = 12,  ///< walls along two sides
    kCorners = 15,
    kBlock = 16,  ///< a piece of wall in one corner
    kBlocks = 19,
    kWall = 20,
    kWater = 21,      ///< ships can go from here up to `kSea`
    kShipBound = 22,  ///< ranks above this bound have a shape (walls that fill a cell in part)
    kStairs = 23,
    kNoCover = 24,    ///< ignored on the upper layers: the base layer counts
    kSeeThrough = 33  ///< ignored on an upper layer: the layer below it counts
};

/// Added to a rank when a character or a warp is in the way, not the land.
inline constexpr int kSomebody = 0x2000;

/// Level of cells without floor.
inline constexpr int kNoFloor = 15;

/// Highest rank of a kind.
int bound(const GameLib& app, int land);
bool passable(const GameLib& app, int rank);
/// Whether a step can't be made; `rank` is what its test (`mov_hit_chk`) has returned.
bool blocked(const GameLib& app, int rank);

/// A passable rank.
int move_ok_hit_get(const GameLib& app);

/// Whether a rank is a hole or deep water: a character can step in, and falls.
bool is_hole(const GameLib& app, int rank);

/// Whether a rank is stairs. Also true if the cell that was looked up last has stairs below an
/// upper layer.
bool toti_kaidan_chk(const GameLib& app, int rank);
/// Whether a cell has stairs or is the landing just above them.
bool IsTotiKaidan(GameLib& app, int rank, int num, int mx, int my);
/// Whether a rank is a wall that fills only part of its cell.
bool isMapAtrHalf(const GameLib& app, int rank);
bool isMapAtrIgnore(const GameLib& app, int rank);
/// The shape of a wall that fills part of its cell, 0 to 11; -1 for other ranks.
int map_hit_grp_chk(const GameLib& app, int rank);
/// The opposite shape of such a wall: a ship is blocked by the land in the cell, not by the water.
int map_toti_hanten(const GameLib& app, int rank);

/// The rank of a cell, from all its layers. Also stores the base layer's rank in `map_hit_base`,
/// and in `map_hit_umi` whether the cell is sea.
int map_data_get(GameLib& app, int mx, int my);
/// The rank from the layers above the base layer, -1 if none of them counts.
int getMapExDataHit(const GameLib& app, int mx, int my);
/// The pattern from the layers above the base layer: the upper one's, or the lower one's if that
/// lies in the range from `first` to `last`.
int getMapExData(const GameLib& app, int mx, int my, int first, int last);

/// The rank of a cell for a character. If the player is in a ship or airship, the rank is what that
/// vehicle can pass, unless `on_foot`. With a `height` other than -1, cells of other levels count
/// as walls.
int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height);

/// The level of a cell, -1 outside the map. At a crossing it is the lower level, unless `height` is
/// -1 or the upper level.
int map_dat_height_get(const GameLib& app, int mx, int my, int height);

/// Whether a cell can be walked on: 0 yes, 1 blocked on foot, 2 without a floor.
int spc_land_hit_chk(GameLib& app, int mx, int my);

// Nobody calls these yet; each says what it is for.

/// The level on which the player walks below a crossing.
int get_ply_height(const GameLib& app);

}  // namespace seirinki
