#include "field/map/tile_terrains.h"

#include <algorithm>
#include <numeric>

#include "field/actors/terrain.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kMaxTileCount = 5000;
constexpr int kVariantOffset = 34;
constexpr int kVariantBit = 0x4000, kAssignedBit = 0x8000;

/// The kinds in the order of their terrains.
constexpr int kOrder[] = {kStairs,
                          kGround,
                          kUnusedAfterGround,
                          kWater,
                          kSea,
                          kUnusedAfterSea,
                          kSlipperyGround,
                          kUnusedAfterSlipperyGround,
                          kOrdinaryGround,
                          kPassable,
                          kWall,
                          kUnshapedTerrain,
                          kTopWall,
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
                          kBaseLayerOnly,
                          kUnusedBeforeSeeThrough,
                          kUnusedBeforeSeeThrough + 1,
                          kUnusedBeforeSeeThrough + 2,
                          kSeeThrough};

/// Assigns terrains, from `first` on, to all tiles of a kind. Returns the next free terrain.
/// `chgWlk` contains the kind of each tile at first. Here it is replaced by the tile's terrain,
/// with `kAssignedBit`, which makes it negative, so that it isn't taken for a kind.
int assign_terrains_of_kind(GameLib& app, int kind, int first) {
    auto& last_terrain = app.atrWlk;
    int terrain = first;
    app.atrWlkSta[kind] = static_cast<int16_t>(first);
    for (int16_t& kind_or_terrain : app.chgWlk) {
        if (kind_or_terrain != kind && kind_or_terrain != kind + kVariantOffset) continue;
        // If no tile is of the kind `kPassable`, the first wall is the first terrain that blocks.
        if (kind == kWall && terrain > 0 && last_terrain[kPassable] == 0)
            last_terrain[kPassable] = static_cast<int16_t>(terrain);
        const int variant = kind_or_terrain == kind ? 0 : kVariantBit;
        kind_or_terrain = static_cast<int16_t>(terrain | kAssignedBit | variant);
        ++terrain;
    }
    if (kind == kGround) ++terrain;  // one terrain stays unused after open ground
    const int count = terrain - first;
    if (count == 0) {
        if (kind == kUnshapedTerrain)
            last_terrain[kUnshapedTerrain] = static_cast<int16_t>(terrain);
        return terrain;
    }
    if (kind == kStairs) app.atrWlkStiStart = static_cast<int16_t>(first);
    // For these two kinds, the value is one past their last terrain.
    const bool is_end_exclusive = kind == kGround || kind == kStairs;
    last_terrain[kind] = static_cast<int16_t>(is_end_exclusive ? terrain : terrain - 1);
    app.atrWlkCnt[kind] = static_cast<int16_t>(count);
    return terrain;
}

int16_t first_non_zero(std::initializer_list<int16_t> values) {
    for (const int16_t value : values) {
        if (value != 0) return value;
    }
    return 0;
}

/// Sets the last terrains of kinds that no tile has. Each needs a value between those of the
/// neighbouring types.
void set_missing_land_bounds(GameLib& app) {
    auto& last_terrain = app.atrWlk;
    auto& count = app.atrWlkCnt;
    constexpr int16_t kUnusedTerrain = kMaxTileCount - 1;
    if (last_terrain[kWater] == 0)
        last_terrain[kWater] = static_cast<int16_t>(last_terrain[kSea] - count[kSea]);
    if (last_terrain[kWater] <= 0)
        last_terrain[kWater] = first_non_zero({last_terrain[kOrdinaryGround], kUnusedTerrain});
    if (last_terrain[kWall] == 0)
        last_terrain[kWall] = first_non_zero({last_terrain[kOrdinaryGround], last_terrain[kWater]});
    if (last_terrain[kPassable] == 0)
        last_terrain[kPassable] =
            last_terrain[kWall] == kUnusedTerrain ? last_terrain[kGround] : last_terrain[kWall];
    if (count[kSea] > 0 && count[kPassable] == 0) {
        if (last_terrain[kSea] < last_terrain[kPassable])
            last_terrain[kPassable] = last_terrain[kGround];
        if (count[kWater] == 0 && last_terrain[kGround] < last_terrain[kWater])
            last_terrain[kWater] = last_terrain[kGround];
    }
    if (last_terrain[kUnusedAfterGround] == 0)
        last_terrain[kUnusedAfterGround] = last_terrain[kPassable];
}

/// Like `set_missing_land_bounds`, but for walls that fill a part of their cell. The kinds of these
/// walls are told apart by comparing terrains with the last one of each kind, so these must not
/// decrease.
void set_missing_wall_bounds(GameLib& app) {
    auto& last_terrain = app.atrWlk;
    // All walls along two sides have to be up to the last terrain of `kBottomRightWall`.
    if (last_terrain[kBottomRightWall] < last_terrain[kTopLeftWall]) {
        const int16_t highest =
            std::max({last_terrain[kTopLeftWall], last_terrain[kTopRightWall],
                      last_terrain[kBottomLeftWall], last_terrain[kBottomRightWall]});
        for (int kind = kTopLeftWall; kind <= kBottomRightWall; ++kind) {
            if (last_terrain[kind] == 0) last_terrain[kind] = highest;
        }
    }
    int16_t previous = static_cast<int16_t>(last_terrain[kUnshapedTerrain] + 1);
    for (int kind = kFirstPartialWall; kind <= kLastPartialWall; ++kind) {
        if (last_terrain[kind] == 0) last_terrain[kind] = previous;
        previous = last_terrain[kind];
    }
}

int count_tiles_of_kinds(const GameLib& app, int first, int end) {
    return std::accumulate(app.atrWlkCnt.begin() + first, app.atrWlkCnt.begin() + end, 0);
}

}  // namespace

void assign_terrains(GameLib& app, std::span<const std::int8_t> kinds) {
    app.atrWlk.fill(0);
    app.atrWlkCnt.fill(0);
    app.atrWlkSta.fill(0);
    app.chgWlk.fill(-1);
    const std::size_t kind_count = std::min<std::size_t>(kinds.size(), kMaxTileCount);
    for (std::size_t i = 0; i < kind_count; ++i)
        app.chgWlk[i] = static_cast<std::uint8_t>(kinds[i]);

    int terrain = 0;
    for (const int kind : kOrder) terrain = assign_terrains_of_kind(app, kind, terrain);
    set_missing_land_bounds(app);
    for (int16_t& tile : app.chgWlk) {
        const bool is_assigned = tile < -1;  // `kAssignedBit` is the sign bit, and -1 = no tile
        if (is_assigned) tile = static_cast<int16_t>(tile & ~kAssignedBit);
    }
    set_missing_wall_bounds(app);
    app.atrCnt_hedge_hit = count_tiles_of_kinds(app, kTopWall, kTopLeftWall);
    app.atrCnt_L_hit = count_tiles_of_kinds(app, kTopLeftWall, kTopLeftQuarter);
    app.atrCnt_blk_hit = count_tiles_of_kinds(app, kTopLeftQuarter, kWall);
}

}  // namespace seirinki
