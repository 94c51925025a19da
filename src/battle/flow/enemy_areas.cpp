/*
 * Keeps track of which battler covers each area of the enemies' grid, finds room for enemies of
 * different sizes, and tells which areas are next to or in front of others. The shared record is
 * `area_emy_idx_tbl`, indexed by position (area minus `kFirstEnemyArea`), and `footprint` turns a
 * size into positions both for marking and for searching. `BtlEmySetAreaGet` doesn't reserve the
 * area that it returns. `BtlEmyAreaDataSet` has to record it before the next enemy is placed, or
 * both could get the same area.
 */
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
#include "state/save_layout.h"

namespace seirinki {
namespace {

using AreaOffsets = std::initializer_list<int>;

/// Returns the areas that an enemy of this size covers, as offsets from its own area.
AreaOffsets footprint(int size) {
    // An offset is 3 × rows + columns, so 4 is one row back and one column across. The lists are
    // static because an `initializer_list` doesn't own its elements: those of a local list would
    // be gone when the caller reads them.
    static constexpr AreaOffsets kOne = {0}, kBlock = {0, 1, 3, 4},
                                 kWhole = {0, 1, 2, 3, 4, 5, 6, 7, 8}, kRow = {0, 1, 2},
                                 kColumn = {0, 3, 6}, kPair = {0, 1}, kDeep = {0, 3};
    switch (size) {
        case enemy_size::block:
            return kBlock;
        case enemy_size::all_areas:
            return kWhole;
        case enemy_size::row:
            return kRow;
        case enemy_size::column:
            return kColumn;
        case enemy_size::pair_in_row:
            return kPair;
        case enemy_size::pair_in_column:
            return kDeep;
        default:
            return kOne;
    }
}

/// Whether an enemy of this size fits into the grid at a position.
bool fits_in_grid(int position, int size) {
    // Row and column are checked separately, because a position past the end of a row still exists
    // in the next one. A pair side by side at position 2 would reach column 2 + 1 = 3, so it
    // doesn't fit.
    const int row = position / kEnemyColumns, column = position % kEnemyColumns;
    return std::ranges::all_of(footprint(size), [&](int offset) {
        return row + offset / kEnemyColumns < kAreaRows &&
               column + offset % kEnemyColumns < kEnemyColumns;
    });
}

/// Returns the positions, 0 to 8, where an enemy of this size has room. An enemy's position is that
/// of its own (first) area.
std::vector<int> free_positions(const GameLib& app, int size, bool ignore_defeated = false) {
    std::vector<int> found;
    for (int position = 0; position < kEnemyAreas; ++position) {
        if (!fits_in_grid(position, size)) continue;
        const bool is_free = std::ranges::all_of(footprint(size), [&](int offset) {
            return IsBtlEmyAreaFree(app, kFirstEnemyArea + position + offset, ignore_defeated);
        });
        if (is_free) found.push_back(position);
    }
    return found;
}

}  // namespace

BattlerIndex BtlEmyAreaIdxGet(const GameLib& app, BattleArea area) {
    if (area < kFirstEnemyArea) return int{area};
    return area < kAreas ? app.area_emy_idx_tbl[area - kFirstEnemyArea] : app.btl_ply_max;
}

BattlerIndex BtlTopAreaEmyIdxGet(const GameLib& app, BattleArea area) {
    // Searches the enemies' own areas, not all that they cover. The index in this table counts
    // enemies only, so adding `btl_ply_max` makes it a battler index.
    const auto at = std::ranges::find(app.mon_set_area_tbl, int{area});
    if (at == app.mon_set_area_tbl.end()) return kNoBattler;
    return app.btl_ply_max + static_cast<int>(at - app.mon_set_area_tbl.begin());
}

void BtlEmyAreaDataSet(GameLib& app, BattleArea area, BattlerIndex idx, int size) {
    // The largest size fills the grid whatever `area` is. Any other size starts at its own area: a
    // block at area 22 has position 4 and covers positions 4, 5, 7 and 8.
    const int first_position = size == enemy_size::all_areas ? 0 : area - kFirstEnemyArea;
    for (const int offset : footprint(size)) {
        const int position = first_position + offset;
        // Keeps writes inside the table, but doesn't notice a footprint that runs over into the
        // next row, so the caller has to pass an area where the size fits.
        if (position < 0 || position >= kEnemyAreas) continue;
        app.area_emy_idx_tbl[position] = static_cast<std::int8_t>(idx);
    }
}

void BtlEmyAreaDataDelete(GameLib& app, BattlerIndex idx) {
    // Searches by battler and not by area, so that one call frees every area of a large enemy.
    std::ranges::replace(app.area_emy_idx_tbl, int{idx}, std::int8_t{kNoBattler});
}

void BtlEmyAreaDataDeleteAll(GameLib& app) { app.area_emy_idx_tbl.fill(kNoBattler); }

int BtlEmyAreaPlacedCount(const GameLib& app, BattlerIndex idx) {
    return static_cast<int>(std::ranges::count(app.area_emy_idx_tbl, int{idx}));
}

bool IsBtlEmyAreaFree(const GameLib& app, BattleArea area, bool ignore_defeated) {
    if (area < kFirstEnemyArea || area >= kAreas) return false;
    const int occupant = app.area_emy_idx_tbl[area - kFirstEnemyArea];
    // `kNoBattler` is below `btl_ply_max`, so an empty area counts as free and never reaches the
    // HP lookup, where -1 would be an invalid index.
    const bool has_enemy = occupant >= app.btl_ply_max;
    return !has_enemy || (ignore_defeated && app.btl_chr_hp[occupant] < 1);
}

bool IsBtlEmyCanPlaced(const GameLib& app, int size, int enemy_index, bool ignore_defeated) {
    if (size == enemy_size::all_areas) return enemy_index == 0;
    // A block covers 2 × 2 areas, but this function only checks two of them, one behind the other.
    // All four are checked later, when the enemy gets its area.
    const int needed_size = size == enemy_size::block ? enemy_size::pair_in_column : size;
    // An enemy that covers a single area never takes that of a fallen enemy.
    const bool can_replace_defeated = ignore_defeated && size != enemy_size::single;
    return !free_positions(app, needed_size, can_replace_defeated).empty();
}

bool has_room_for_size(const GameLib& app, int size) { return !free_positions(app, size).empty(); }

bool has_room_at(const GameLib& app, BattleArea area, int size,
                 std::initializer_list<int> leaving_enemies) {
    if (area < kFirstEnemyArea || !fits_in_grid(area - kFirstEnemyArea, size)) return false;
    return std::ranges::all_of(footprint(size), [&](int offset) {
        return IsBtlEmyAreaFree(app, area + offset) ||
               std::ranges::count(leaving_enemies, int{BtlEmyAreaIdxGet(app, area + offset)}) > 0;
    });
}

BattleArea BtlEmySetAreaGet(GameLib& app, int size, int enemy_index, int enemy_count) {
    if (!IsBtlEmyCanPlaced(app, size, enemy_index)) return -1;
    if (size == enemy_size::all_areas) return kFirstEnemyArea;
    if (enemy_index == 0 && enemy_count <= 1) {
        if (size == enemy_size::row) return enemy_area::start_of_middle_row;
        const bool covers_front_row =
            size == enemy_size::column || size == enemy_size::pair_in_column;
        return covers_front_row ? enemy_area::middle_of_front_row : enemy_area::centre;
    }
    const std::vector<int> free = free_positions(app, size);
    // This can still happen for a block, as the check above looked at only two of its areas.
    // Returning here also avoids a remainder by zero below.
    if (free.empty()) return -1;
    // With free positions 0, 1 and 4 and the random number 5, 5 % 3 = 2 selects position 4, which
    // is area 22.
    return kFirstEnemyArea + free[srnd(app) % free.size()];
}

bool BtlNotCenterAreaSetChk(const GameLib& app) {
    return GDAT::not_center_area_btl_no_tbl.contains(get(app, saved::monster_group));
}

bool IsBtlAreaRinsetu(BattleArea area, int other) {
    if (area < 0 || area >= kPartyAreas) return false;
    return GDAT::areaRinsetuChkTbl[area].contains(other);
}

bool are_neighbours(const GameLib& app, BattlerIndex idx, BattlerIndex other) {
    return IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[other]);
}

bool IsBtlEmyAreaRinsetu(BattleArea area, int other, int another) {
    if (area < kFirstEnemyArea || area >= kAreas) return false;
    const auto near = GDAT::emyAreaRinsetuChkTbl[area - kFirstEnemyArea];
    return near.contains(other) || near.contains(another);
}

bool IsBtlEmyAreaFront(const GameLib& app, BattlerIndex idx, BattleArea area) {
    if (area < kFirstEnemyArea + kEnemyColumns) return false;
    if (!GDAT::damageCutEmyGroup.contains(get(app, saved::monster_group))) return false;
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        // `btl_chr_area` holds one area per battler, so an enemy that covers several protects only
        // the area directly behind that one. Leaving out `idx` keeps an enemy that is several rows
        // deep from protecting itself.
        const bool is_in_front = app.btl_chr_area[other] == area - kEnemyColumns;
        if (other != idx && is_in_front && app.btl_chr_hp_write[other] > 0) return true;
    }
    return false;
}

bool IsBtlDefaultHantenEmy(int model) { return GDAT::hanten_emy_model_tbl.contains(model); }
bool IsBtlDefaultHantenHitogata(int model) { return GDAT::hanten_otomo_model_tbl.contains(model); }

bool IsBtlChrHanten(const GameLib& app, BattlerIndex idx) { return app.btl_chr_vector[idx] != 0; }

}  // namespace seirinki
