#pragma once

namespace seirinki {
struct GameLib;

// The terrain of a cell is a number, which determines who can pass the cell.
// `assign_terrains` numbers the tiles of a sheet by kind, such as ground, sea or walls, so all
// terrains of one kind are consecutive. For each kind, `atrWlkSta` holds the first one, `atrWlkCnt`
// their number, and `atrWlk` the last one (see
// `terrain_bound`).
//
// The values of `TerrainKind` are the kinds. The terrains aren't in the order of these values: see
// `kOrder` in field/map/tile_terrains.cpp.

enum TerrainKind : int {
    kGround = 0,
    kPassable = 1,  ///< terrains below the last one of this kind can be walked on
    kUnusedAfterGround = 2,
    kSea = 3,
    kUnusedAfterSea = 4,
    kSlipperyGround = 5,  ///< slippery ground: the terrains after the last sea
    kUnusedAfterSlipperyGround = 6,
    kOrdinaryGround = 7,  ///< ordinary ground: the terrains after the last slippery ground

    // Walls that fill only part of their cell: along one side, along two sides, or in one corner.
    kTopWall = 8,
    kBottomWall,
    kLeftWall,
    kRightWall,
    kTopLeftWall,
    kTopRightWall,
    kBottomLeftWall,
    kBottomRightWall,
    kTopLeftQuarter,
    kTopRightQuarter,
    kBottomLeftQuarter,
    kBottomRightQuarter,
    kFirstPartialWall = kTopWall,
    kLastPartialWall = kBottomRightQuarter,

    kWall = 20,
    kWater = 21,            ///< water for ships: from its own last terrain to the last sea
    kUnshapedTerrain = 22,  ///< terrains after these are walls that fill part of their cell
    kStairs = 23,
    kBaseLayerOnly = 24,  ///< ignored on the upper layers: the base layer is used
    kUnusedBeforeSeeThrough = 25,
    kSeeThrough = 33  ///< ignored on an upper layer: the layer below it is used
};

/// The bits of a cell in the layers of a map that contain its terrain.
inline constexpr int kTerrainBits = 0xfff;
/// Added to a terrain if a character or a warp blocks the cell, and not the land itself.
inline constexpr int kObstacleFlag = 0x2000;

/// Height level of cells without a floor.
inline constexpr int kNoFloor = 15;
/// Stands for all height levels.
inline constexpr int kAnyLevel = -1;

/// Returns the last terrain of a kind. For ground and stairs, returns the one after it. For
/// `kPassable`, returns the first terrain that blocks.
int terrain_bound(const GameLib& app, int kind);
bool is_passable(const GameLib& app, int terrain);
/// Whether a step is blocked. `terrain` is the result of the step's collision test (`mov_hit_chk`).
bool is_blocked(const GameLib& app, int terrain);

/// Returns a terrain that is always passable.
int move_ok_hit_get(const GameLib& app);

/// Whether `terrain` is a hole or deep water. Characters can step into it, and fall.
bool is_hole(const GameLib& app, int terrain);
bool is_slippery(const GameLib& app, int terrain);

/// Whether `terrain` is stairs. Also returns true if the cell that was looked up last
/// has stairs on its base layer.
bool toti_kaidan_chk(const GameLib& app, int terrain);
/// Whether a cell has stairs or is the landing directly above them.
bool IsTotiKaidan(GameLib& app, int terrain, int num, int mx, int my);
/// Whether `terrain` is a wall that fills only part of its cell.
bool isMapAtrHalf(const GameLib& app, int terrain);
bool isMapAtrIgnore(const GameLib& app, int terrain);
/// Returns the shape, from 0 to 11, of a wall that fills part of its cell, or -1 if `terrain` is
/// other land.
int map_hit_grp_chk(const GameLib& app, int terrain);
/// For a wall that fills part of its cell, returns the terrain of the wall with the opposite
/// shape. Ships use this, because they are blocked by the land in the cell, not by the water.
int map_toti_hanten(const GameLib& app, int terrain);

/// Returns the terrain of a cell, computed from all its layers. Also stores
/// the base layer's terrain in `map_hit_base`, and in `map_hit_umi` whether the cell is sea.
int map_data_get(GameLib& app, int mx, int my);
/// Returns the terrain from the layers above the base layer, or -1 if none of them counts.
int getMapExDataHit(const GameLib& app, int mx, int my);
/// Returns the pattern from the layers above the base layer: that of the upper layer, or that of
/// the lower layer if it is in the range from `first` to `last`, or if the upper layer is empty.
/// With `first` = -1, there is no such range.
int getMapExData(const GameLib& app, int mx, int my, int first, int last);

/// Returns the terrain of a cell for a character. If the player is in a ship or airship, the
/// terrain shows where that vehicle can go, unless `on_foot` is set. With a `height`, cells on
/// other levels count as walls, unless stairs lead there.
int map_hit_get(GameLib& app, int num, int mx, int my, bool on_foot = false,
                int height = kAnyLevel);

/// Like `map_hit_get`, but for a character on foot, even if the player is in a vehicle.
inline int terrain_on_foot(GameLib& app, int num, int mx, int my) {
    constexpr bool kOnFoot = true;
    return map_hit_get(app, num, mx, my, kOnFoot);
}

/// Returns the height level of a cell, or -1 outside the map. At a crossing, returns the lower
/// level, unless `height` is `kAnyLevel` or the upper level.
int map_dat_height_get(const GameLib& app, int mx, int my, int height = kAnyLevel);

/// Returns whether a cell can be walked on: 0 = yes, 1 = blocked on foot, 2 = no floor.
int spc_land_hit_chk(GameLib& app, int mx, int my);

// Not called yet: the function below.

/// Returns the level on which the player walks below a crossing.
int get_ply_height(const GameLib& app);

}  // namespace seirinki
