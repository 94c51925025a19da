#include "field/map/tile_ranks.h"

#include <algorithm>
#include <numeric>

#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTiles = 5000;
constexpr int kVariant = 34;
constexpr int kVariantBit = 0x4000, kRankedBit = 0x8000;

/// The order of the kinds of land.
constexpr int kOrder[] = {23, 0,  2,  21, 3,  4,  5,  6,  7,  1,  20, 22, 8,  9, 10,
                          11, 12, 13, 14, 15, 16, 17, 18, 19, 24, 25, 26, 27, 33};

void rank_land(GameLib& app, int land, int& rank) {
    auto& last = app.atrWlk;
    const int first = rank;
    app.atrWlkSta[land] = static_cast<int16_t>(first);
    for (int16_t& tile : app.chgWlk) {
        if (tile != land && tile != land + kVariant) continue;
        if (land == 20 && rank > 0 && last[1] == 0) last[1] = static_cast<int16_t>(rank);
        const int variant = tile == land ? 0 : kVariantBit;
        tile = static_cast<int16_t>(rank++ | kRankedBit | variant);
    }
    if (land == 0) ++rank;  // one rank stays free behind open ground
    const int count = rank - first;
    if (count == 0) {
        if (land == 22) last[22] = static_cast<int16_t>(rank);
        return;
    }
    if (land == 23) app.atrWlkStiStart = static_cast<int16_t>(first);
    const bool beyond = land == 0 || land == 23;  // their bound is the rank behind the last
    last[land] = static_cast<int16_t>(beyond ? rank : rank - 1);
    app.atrWlkCnt[land] = static_cast<int16_t>(count);
}

int16_t first_set(std::initializer_list<int16_t> values) {
    for (const int16_t value : values) {
        if (value != 0) return value;
    }
    return 0;
}

/// Kinds that the tiles don't have still need a bound between their neighbours.
void bound_missing_lands(GameLib& app) {
    auto& last = app.atrWlk;
    auto& count = app.atrWlkCnt;
    constexpr int16_t kNever = kTiles - 1;
    if (last[21] == 0) last[21] = static_cast<int16_t>(last[3] - count[3]);
    if (last[21] <= 0) last[21] = first_set({last[7], kNever});
    if (last[20] == 0) last[20] = first_set({last[7], last[21]});
    if (last[1] == 0) last[1] = last[20] == kNever ? last[0] : last[20];
    if (count[3] > 0 && count[1] == 0) {
        if (last[3] < last[1]) last[1] = last[0];
        if (count[21] == 0 && last[0] < last[21]) last[21] = last[0];
    }
    if (last[2] == 0) last[2] = last[1];
}

void bound_missing_walls(GameLib& app) {
    auto& last = app.atrWlk;
    if (last[15] < last[12]) {
        const int16_t highest = std::max({last[12], last[13], last[14], last[15]});
        for (int land = 12; land <= 15; ++land) {
            if (last[land] == 0) last[land] = highest;
        }
    }
    int16_t before = static_cast<int16_t>(last[22] + 1);
    for (int land = 8; land <= 19; ++land) {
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
    const std::size_t known = std::min<std::size_t>(lands.size(), kTiles);
    for (std::size_t i = 0; i < known; ++i) app.chgWlk[i] = static_cast<std::uint8_t>(lands[i]);

    int rank = 0;
    for (const int land : kOrder) rank_land(app, land, rank);
    bound_missing_lands(app);
    for (int16_t& tile : app.chgWlk) {
        if (tile < -1) tile = static_cast<int16_t>(tile & ~kRankedBit);
    }
    bound_missing_walls(app);
    app.atrCnt_hedge_hit = count_of(app, 8, 12);
    app.atrCnt_L_hit = count_of(app, 12, 16);
    app.atrCnt_blk_hit = count_of(app, 16, 20);
}

}  // namespace seirinki
