#include "field/map/tile_ranks.h"

#include <algorithm>
#include <numeric>

#include "field/actors/land.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kRankedTiles = 5000;
constexpr int kVariant = 34;
constexpr int kVariantBit = 0x4000, kRankedBit = 0x8000;

/// The land types in the order of their ranks.
constexpr int kOrder[] = {kStairs,  kGround,   2,     kWater,     kSea,       4,  kCounter, 6,
                          kMark,    kPassable, kWall, kShipBound, kHedge,     9,  10,       kHedges,
                          kCorner,  13,        14,    kCorners,   kBlock,     17, 18,       kBlocks,
                          kNoCover, 25,        26,    27,         kSeeThrough};

void rank_land(GameLib& app, int land, int& rank) {
    auto& last = app.atrWlk;
    const int first = rank;
    app.atrWlkSta[land] = static_cast<int16_t>(first);
    for (int16_t& tile : app.chgWlk) {
        if (tile != land && tile != land + kVariant) continue;
        if (land == kWall && rank > 0 && last[kPassable] == 0)
            last[kPassable] = static_cast<int16_t>(rank);
        const int variant = tile == land ? 0 : kVariantBit;
        tile = static_cast<int16_t>(rank++ | kRankedBit | variant);
    }
    if (land == kGround) ++rank;  // one rank stays unused after open ground
    const int count = rank - first;
    if (count == 0) {
        if (land == kShipBound) last[kShipBound] = static_cast<int16_t>(rank);
        return;
    }
    if (land == kStairs) app.atrWlkStiStart = static_cast<int16_t>(first);
    const bool beyond =
        land == kGround || land == kStairs;  // for these two, the bound is one past their last rank
    last[land] = static_cast<int16_t>(beyond ? rank : rank - 1);
    app.atrWlkCnt[land] = static_cast<int16_t>(count);
}

int16_t first_set(std::initializer_list<int16_t> values) {
    for (const int16_t value : values) {
        if (value != 0) return value;
    }
    return 0;
}

/// Sets the bounds of land types that no tile has. Each needs a value between the bounds of the
/// neighbouring types.
void bound_missing_lands(GameLib& app) {
    auto& last = app.atrWlk;
    auto& count = app.atrWlkCnt;
    constexpr int16_t kNever = kRankedTiles - 1;
    if (last[kWater] == 0) last[kWater] = static_cast<int16_t>(last[kSea] - count[kSea]);
    if (last[kWater] <= 0) last[kWater] = first_set({last[kMark], kNever});
    if (last[kWall] == 0) last[kWall] = first_set({last[kMark], last[kWater]});
    if (last[kPassable] == 0) last[kPassable] = last[kWall] == kNever ? last[kGround] : last[kWall];
    if (count[kSea] > 0 && count[kPassable] == 0) {
        if (last[kSea] < last[kPassable]) last[kPassable] = last[kGround];
        if (count[kWater] == 0 && last[kGround] < last[kWater]) last[kWater] = last[kGround];
    }
    if (last[2] == 0) last[2] = last[kPassable];
}

void bound_missing_walls(GameLib& app) {
    auto& last = app.atrWlk;
    if (last[kCorners] < last[kCorner]) {
        const int16_t highest = std::max({last[kCorner], last[13], last[14], last[kCorners]});
        for (int land = kCorner; land <= kCorners; ++land) {
            if (last[land] == 0) last[land] = highest;
        }
    }
    int16_t before = static_cast<int16_t>(last[kShipBound] + 1);
    for (int land = kHedge; land <= kBlocks; ++land) {
        if (last[land] == 0) last[land] = before;
        before = last[land];
    }
}

int count_of(const GameLib& app, int first, int end) {
    return std::accumulate(app.atrWlkCnt.begin() + first, app.atrWlkCnt.begin() + end, 0);
}

}  // namespace

void rank_tiles(GameLib& app, std::span<const std::int8_t> lands) {
    app.atrWlk.fill(0);
    app.atrWlkCnt.fill(0);
    app.atrWlkSta.fill(0);
    app.chgWlk.fill(-1);
    const std::size_t known = std::min<std::size_t>(lands.size(), kRankedTiles);
    for (std::size_t i = 0; i < known; ++i) app.chgWlk[i] = static_cast<std::uint8_t>(lands[i]);

    int rank = 0;
    for (const int land : kOrder) rank_land(app, land, rank);
    bound_missing_lands(app);
    for (int16_t& tile : app.chgWlk) {
        if (tile < -1) tile = static_cast<int16_t>(tile & ~kRankedBit);
    }
    bound_missing_walls(app);
    app.atrCnt_hedge_hit = count_of(app, kHedge, kCorner);
    app.atrCnt_L_hit = count_of(app, kCorner, kBlock);
    app.atrCnt_blk_hit = count_of(app, kBlock, kWall);
}

}  // namespace seirinki
