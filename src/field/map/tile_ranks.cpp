/*
 * Turns the land type of each tile into a rank, so that a type can be recognised by comparing a
 * rank with bounds. rank_tiles copies the types into chgWlk, and one pass per entry of kOrder then
 * replaces them there with consecutive ranks, noting start, count and bound of the type. Types
 * without tiles have no bound after that, so the two set_missing functions derive one from their
 * neighbours. They build on each other's results, so their order matters.
 */
#include "field/map/tile_ranks.h"

#include <algorithm>
#include <numeric>

#include "field/actors/land_types.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kRankedTiles = 5000;
constexpr int kVariant = 34;
// Ranks stay below 0x4000, which leaves both bits free. kRankedBit makes a finished tile negative,
// so that later passes don't take its rank for a land type; it is removed at the end. kVariantBit
// stays: rank 20 of a variant ends up as 0x4014.
constexpr int kVariantBit = 0x4000, kRankedBit = 0x8000;

/// The land types in the order of their ranks.
constexpr int kOrder[] = {kStairs,
                          kGround,
                          2,
                          kWater,
                          kSea,
                          4,
                          kSlipperyGround,
                          6,
                          kOrdinaryGround,
                          kPassable,
                          kWall,
                          kUnshapedBound,
                          kFirstEdgeWall,
                          9,
                          10,
                          kLastEdgeWall,
                          kFirstCornerWall,
                          13,
                          14,
                          kLastCornerWall,
                          kFirstQuarterWall,
                          17,
                          18,
                          kLastQuarterWall,
                          kBaseLayerOnly,
                          25,
                          26,
                          27,
                          kSeeThrough};

void assign_ranks(GameLib& app, int land, int& rank) {
    auto& last_rank = app.atrWlk;
    const int first = rank;
    app.atrWlkSta[land] = static_cast<int16_t>(first);
    for (int16_t& tile : app.chgWlk) {
        if (tile != land && tile != land + kVariant) continue;
        // Without passable tiles, their bound becomes the rank of the first wall tile.
        if (land == kWall && rank > 0 && last_rank[kPassable] == 0)
            last_rank[kPassable] = static_cast<int16_t>(rank);
        const int variant = tile == land ? 0 : kVariantBit;
        tile = static_cast<int16_t>(rank++ | kRankedBit | variant);
    }
    if (land == kGround) ++rank;  // one rank stays unused after open ground
    // For open ground this includes the unused rank, so its count is never 0. With 3 stairs and 10
    // ground tiles, stairs get ranks 0 to 2 and bound 3; ground gets 3 to 12, rank 13 stays
    // unused, and its bound is 14 and its count 11.
    const int count = rank - first;
    // The bound stays 0, which means missing. No type with tiles can have bound 0, because ground
    // takes at least one rank and everything after it starts at 1 or higher.
    if (count == 0) {
        if (land == kUnshapedBound) last_rank[kUnshapedBound] = static_cast<int16_t>(rank);
        return;
    }
    if (land == kStairs) app.atrWlkStiStart = static_cast<int16_t>(first);
    const bool is_end_exclusive =
        land == kGround || land == kStairs;  // for these two, the bound is one past their last rank
    last_rank[land] = static_cast<int16_t>(is_end_exclusive ? rank : rank - 1);
    app.atrWlkCnt[land] = static_cast<int16_t>(count);
}

int16_t first_non_zero(std::initializer_list<int16_t> values) {
    for (const int16_t value : values) {
        if (value != 0) return value;
    }
    return 0;
}

/// Sets the bounds of land types that no tile has. Each needs a value between the bounds of the
/// neighbouring types.
void set_missing_land_bounds(GameLib& app) {
    auto& last_rank = app.atrWlk;
    auto& count = app.atrWlkCnt;
    constexpr int16_t kNever = kRankedTiles - 1;
    // This is the rank just before the first sea tile: sea on ranks 14 to 18 gives 18 - 5 = 13.
    // Without sea it gives 0, and the next step takes over.
    if (last_rank[kWater] == 0)
        last_rank[kWater] = static_cast<int16_t>(last_rank[kSea] - count[kSea]);
    if (last_rank[kWater] <= 0)
        last_rank[kWater] = first_non_zero({last_rank[kOrdinaryGround], kNever});
    if (last_rank[kWall] == 0)
        last_rank[kWall] = first_non_zero({last_rank[kOrdinaryGround], last_rank[kWater]});
    // Only reached without wall tiles. kNever here means that the wall found no real neighbour to
    // copy, so open ground is the limit.
    if (last_rank[kPassable] == 0)
        last_rank[kPassable] = last_rank[kWall] == kNever ? last_rank[kGround] : last_rank[kWall];
    // Keeps the sea above the passable bound. With ground bound 11, sea on 11 to 15 and walls from
    // 16, the passable bound was 16 and drops to 11.
    if (count[kSea] > 0 && count[kPassable] == 0) {
        if (last_rank[kSea] < last_rank[kPassable]) last_rank[kPassable] = last_rank[kGround];
        if (count[kWater] == 0 && last_rank[kGround] < last_rank[kWater])
            last_rank[kWater] = last_rank[kGround];
    }
    if (last_rank[2] == 0) last_rank[2] = last_rank[kPassable];
}

void set_missing_wall_bounds(GameLib& app) {
    auto& last_rank = app.atrWlk;
    // True if the last corner type has no tiles but the first has. Gaps then take the highest
    // bound of the group: 40, 0, 45, 0 becomes 40, 45, 45, 45.
    if (last_rank[kLastCornerWall] < last_rank[kFirstCornerWall]) {
        const int16_t highest = std::max({last_rank[kFirstCornerWall], last_rank[13], last_rank[14],
                                          last_rank[kLastCornerWall]});
        for (int land = kFirstCornerWall; land <= kLastCornerWall; ++land) {
            if (last_rank[land] == 0) last_rank[land] = highest;
        }
    }
    // Any other missing wall type repeats the bound before it, which gives it an empty range.
    int16_t previous = static_cast<int16_t>(last_rank[kUnshapedBound] + 1);
    for (int land = kFirstEdgeWall; land <= kLastQuarterWall; ++land) {
        if (last_rank[land] == 0) last_rank[land] = previous;
        previous = last_rank[land];
    }
}

int tiles_between(const GameLib& app, int first, int end) {
    return std::accumulate(app.atrWlkCnt.begin() + first, app.atrWlkCnt.begin() + end, 0);
}

}  // namespace

void rank_tiles(GameLib& app, std::span<const std::int8_t> lands) {
    app.atrWlk.fill(0);
    app.atrWlkCnt.fill(0);
    app.atrWlkSta.fill(0);
    app.chgWlk.fill(-1);
    const std::size_t land_count = std::min<std::size_t>(lands.size(), kRankedTiles);
    // The cast turns negative types into 128 to 255. Otherwise they would look like unused entries
    // (-1) or like tiles already ranked.
    for (std::size_t i = 0; i < land_count; ++i)
        app.chgWlk[i] = static_cast<std::uint8_t>(lands[i]);

    int rank = 0;
    for (const int land : kOrder) assign_ranks(app, land, rank);
    set_missing_land_bounds(app);
    // -1 marks entries without a tile and has to survive; ranked tiles are all lower than that.
    for (int16_t& tile : app.chgWlk) {
        if (tile < -1) tile = static_cast<int16_t>(tile & ~kRankedBit);
    }
    set_missing_wall_bounds(app);
    app.atrCnt_hedge_hit = tiles_between(app, kFirstEdgeWall, kFirstCornerWall);
    app.atrCnt_L_hit = tiles_between(app, kFirstCornerWall, kFirstQuarterWall);
    app.atrCnt_blk_hit = tiles_between(app, kFirstQuarterWall, kWall);
}

}  // namespace seirinki
