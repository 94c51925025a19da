#pragma once

namespace seirinki {
struct GameLib;

// How a cell may be passed is a rank: each tile sheet numbers its patterns by the kind of land, so
// that a kind is a range of ranks and every question a comparison. `atrWlk` holds the highest rank
// of a kind, `atrWlkCnt` how many patterns it has, `atrWlkSta` its first rank.

enum Land : int {
    kGround = 0,
    kPassable = 1,  ///< ranks below its bound can be walked on
    kSea = 3,
    kCounter = 5,  ///< above the sea up to here: counters, which are also slippery
    kMark = 7,     ///< above counters up to here: marked spots
    kHedge = 8,    ///< the first of four: a wall at the top, bottom, left or right
    kHedges = 11,  ///< and the last
    kCorner = 12,  ///< walls along two sides
    kCorners = 15,
    kBlock = 16,  ///< a piece in one corner
    kBlocks = 19,
    kWall = 20,
    kWater = 21,      ///< from here to `kSea` a ship can go
    kShipBound = 22,  ///< ranks above have a shape
    kStairs = 23,
    kNoCover = 24,    ///< doesn't count on the upper layers
    kSeeThrough = 33  ///< lets the layer below count
};

/// Added to a rank: somebody or a step-on warp is in the way, not the land.
inline constexpr int kSomebody = 0x2000;

/// Level of cells without floor.
inline constexpr int kNoFloor = 15;

/// Highest rank of a kind.
int bound(const GameLib& app, int land);
bool passable(const GameLib& app, int rank);
/// Whether a step with this result can't be made.
bool blocked(const GameLib& app, int rank);

/// A passable rank.
int move_ok_hit_get(const GameLib& app);

/// Holes and deep water: one can step in, and falls.
bool is_hole(const GameLib& app, int rank);

/// Stairs, also under an upper layer when the cell was the last one looked up.
bool toti_kaidan_chk(const GameLib& app, int rank);
/// Stairs, or the landing just above them.
bool IsTotiKaidan(GameLib& app, int rank, int num, int mx, int my);
/// Walls that fill a cell in part.
bool isMapAtrHalf(const GameLib& app, int rank);
bool isMapAtrIgnore(const GameLib& app, int rank);
/// 0 to 11 for the shape of a part-cell wall, or -1.
int map_hit_grp_chk(const GameLib& app, int rank);
/// The land side of a shape as a ship meets it.
int map_toti_hanten(const GameLib& app, int rank);

/// Rank of a cell from all layers. Notes the base layer's in `map_hit_base`, and sea in
/// `map_hit_umi`.
int map_data_get(GameLib& app, int mx, int my);
/// Rank of the layers above the base, -1 when none counts.
int getMapExDataHit(const GameLib& app, int mx, int my);
/// Pattern of the layers above the base; the lower one's when it lies in the range asked for.
int getMapExData(const GameLib& app, int mx, int my, int first, int last);

/// Rank of a cell for somebody: the player sees it from the saddle of a ship or airship unless
/// `on_foot`. With a `height` that isn't -1, cells of other levels turn into walls.
int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot, int height);

/// Level of a cell, -1 outside the map. A crossing answers its lower level to those who ask from
/// another than its upper one.
int map_dat_height_get(const GameLib& app, int mx, int my, int height);

/// 2 without floor, 1 blocked on foot, 0 free.
int spc_land_hit_chk(GameLib& app, int mx, int my);

// Nobody calls these yet; each says what it is for.

/// Level that the player keeps below a crossing.
int get_ply_height(const GameLib& app);

}  // namespace seirinki
