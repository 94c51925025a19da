#include "battle/flow/enemy_areas.h"

#include <algorithm>
#include <initializer_list>
#include <vector>

#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "data/tables/battle_cast.h"
#include "data/tables/encounters.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirst = kPartyAreas;  // the first area of the enemies

using Areas = std::initializer_list<int>;

/// Returns the areas that an enemy of this size covers, as offsets from its own area.
Areas footprint(int size) {
    static constexpr Areas kOne = {0}, kBlock = {0, 1, 3, 4}, kWhole = {0, 1, 2, 3, 4, 5, 6, 7, 8},
                           kRow = {0, 1, 2}, kColumn = {0, 3, 6}, kPair = {0, 1}, kDeep = {0, 3};
    switch (size) {
        case enemy_size::block:
            return kBlock;
        case enemy_size::whole:
            return kWhole;
        case enemy_size::row:
            return kRow;
        case enemy_size::column:
            return kColumn;
        case enemy_size::pair:
            return kPair;
        case enemy_size::deep:
            return kDeep;
        default:
            return kOne;
    }
}

/// Whether an enemy of this size fits into the grid at a position.
bool fits(int position, int size) {
    const int row = position / kEnemyColumns, column = position % kEnemyColumns;
    return std::ranges::all_of(footprint(size), [&](int step) {
        return row + step / kEnemyColumns < kAreaRows &&
               column + step % kEnemyColumns < kEnemyColumns;
    });
}

/// Returns the positions, 0 to 8, where an enemy of this size has room. An enemy's position is that
/// of its own (first) area.
std::vector<int> free_positions(const GameLib& app, int size, bool over_fallen) {
    std::vector<int> found;
    for (int position = 0; position < kEnemyAreas; ++position) {
        if (!fits(position, size)) continue;
        const bool free = std::ranges::all_of(footprint(size), [&](int step) {
            return IsBtlEmyAreaFree(app, kFirst + position + step, over_fallen);
        });
        if (free) found.push_back(position);
    }
    return found;
}

}  // namespace

BattlerNo BtlEmyAreaIdxGet(const GameLib& app, AreaNo area) {
    if (area < kFirst) return int{area};
    return area < kAreas ? app.area_emy_idx_tbl[area - kFirst] : app.btl_ply_max;
}

BattlerNo BtlTopAreaEmyIdxGet(const GameLib& app, AreaNo area) {
    const auto at = std::ranges::find(app.mon_set_area_tbl, int{area});
    if (at == app.mon_set_area_tbl.end()) return kNoBattler;
    return app.btl_ply_max + static_cast<int>(at - app.mon_set_area_tbl.begin());
}

void BtlEmyAreaDataSet(GameLib& app, AreaNo area, BattlerNo idx, int size) {
    const int own = size == enemy_size::whole ? 0 : area - kFirst;
    for (const int step : footprint(size)) {
        const int position = own + step;
        if (position < 0 || position >= kEnemyAreas) continue;
        app.area_emy_idx_tbl[position] = static_cast<std::int8_t>(idx);
    }
}

void BtlEmyAreaDataDelete(GameLib& app, BattlerNo idx) {
    std::ranges::replace(app.area_emy_idx_tbl, int{idx}, std::int8_t{kNoBattler});
}

void BtlEmyAreaDataDeleteAll(GameLib& app) { app.area_emy_idx_tbl.fill(kNoBattler); }

int BtlEmyAreaPlacedCount(const GameLib& app, BattlerNo idx) {
    return static_cast<int>(std::ranges::count(app.area_emy_idx_tbl, int{idx}));
}

bool IsBtlEmyAreaFree(const GameLib& app, AreaNo area, bool over_fallen) {
    if (area < kFirst || area >= kAreas) return false;
    const int holder = app.area_emy_idx_tbl[area - kFirst];
    return holder < app.btl_ply_max || (over_fallen && app.btl_chr_hp[holder] < 1);
}

bool IsBtlEmyCanPlaced(const GameLib& app, int size, int number, bool over_fallen) {
    if (size == enemy_size::whole) return number == 0;
    // A block covers 2 × 2 areas, but this function only checks two of them, one behind the other.
    // All four are checked later, when the enemy gets its area.
    const int needs = size == enemy_size::block ? enemy_size::deep : size;
    return !free_positions(app, needs, over_fallen && size != enemy_size::one).empty();
}

bool has_whole_room(const GameLib& app, int size) {
    return !free_positions(app, size, false).empty();
}

bool has_room_at(const GameLib& app, AreaNo area, int size, std::initializer_list<int> leaving) {
    if (area < kFirst || !fits(area - kFirst, size)) return false;
    return std::ranges::all_of(footprint(size), [&](int step) {
        return IsBtlEmyAreaFree(app, area + step, false) ||
               std::ranges::count(leaving, int{BtlEmyAreaIdxGet(app, area + step)}) > 0;
    });
}

AreaNo BtlEmySetAreaGet(GameLib& app, int size, int number, int members) {
    constexpr int kCentre = 22;
    if (!IsBtlEmyCanPlaced(app, size, number, false)) return -1;
    if (size == enemy_size::whole) return kFirst;
    if (number == 0 && members <= 1) {
        if (size == enemy_size::row) return 21;
        return size == enemy_size::column || size == enemy_size::deep ? 19 : kCentre;
    }
    const std::vector<int> free = free_positions(app, size, false);
    if (free.empty()) return -1;
    return kFirst + free[srnd(app) % free.size()];
}

bool BtlNotCenterAreaSetChk(const GameLib& app) {
    return GDAT::not_center_area_btl_no_tbl.contains(get(app, place::monster_group));
}

bool IsBtlAreaRinsetu(AreaNo area, int other) {
    if (area < 0 || area >= kPartyAreas) return false;
    return GDAT::areaRinsetuChkTbl[area].contains(other);
}

bool IsBtlEmyAreaRinsetu(AreaNo area, int other, int another) {
    if (area < kFirst || area >= kAreas) return false;
    const auto near = GDAT::emyAreaRinsetuChkTbl[area - kFirst];
    return near.contains(other) || near.contains(another);
}

bool IsBtlEmyAreaFront(const GameLib& app, BattlerNo idx, AreaNo area) {
    if (area < kFirst + kEnemyColumns) return false;
    if (!GDAT::damageCutEmyGroup.contains(get(app, place::monster_group))) return false;
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        const bool ahead = app.btl_chr_area[other] == area - kEnemyColumns;
        if (other != idx && ahead && app.btl_chr_hp_write[other] > 0) return true;
    }
    return false;
}

bool IsBtlDefaultHantenEmy(int model) { return GDAT::hanten_emy_model_tbl.contains(model); }
bool IsBtlDefaultHantenHitogata(int model) { return GDAT::hanten_otomo_model_tbl.contains(model); }

bool IsBtlChrHanten(const GameLib& app, BattlerNo idx) { return app.btl_chr_vector[idx] != 0; }

}  // namespace seirinki
