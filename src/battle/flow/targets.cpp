/*
 * Works out which battlers an action hits and keeps their indexes in a table in `GameLib`.
 * `BtlTargetSetRange` settles the attacker and the range, lets a `TargetCollector` turn the aimed
 * area into battlers, and adds them to the table, which `unique_targets` and others then read.
 * Setting targets only adds entries, so a new list needs `BtlTargetReset` first. A second group of
 * functions picks substitutes when a target has no HP left or stands in the wrong row. The random
 * picks advance the generator in `GameLib`, so the number of draws they make affects every later
 * draw.
 */
#include "battle/flow/targets.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "battle/action.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// Limits the random draws, so that a search ends even if no battler meets the condition. After
// that, the choice is fixed.
constexpr int kMaxTries = 99;

/// Returns the battler that is hit in an area. A large enemy is hit in every area that it covers.
int battler_in_area(const GameLib& app, BattleArea area) {
    return area < kFirstEnemyArea ? BtlAreaChrGet(app, area) : BtlEmyAreaIdxGet(app, area);
}

/// Whether a battler of the party stands in the front row. Among the enemies, this is also true for
/// the middle row, because their rows are only half as long.
bool is_in_front_row(const GameLib& app, int idx) {
    // The remainder removes the offset of the side, so one comparison serves both sides.
    return app.btl_chr_area[idx] % kPartyAreas < kPartyColumns;
}

/// Collects the battlers that an action reaches, in the order in which they are hit.
class TargetCollector {
    const GameLib& app_;
    const Action& action_;
    std::vector<int> found_;

    // Areas without a battler and battlers that the action can't target are dropped here, so
    // callers can pass on any lookup result.
    void add(int idx) {
        if (is_battler(idx) && IsBtlTargetSetOk(app_, action_, idx)) found_.push_back(idx);
    }

    // Redirects a hit on a summoned battler to its summoner. Unlike `add`, this doesn't ask
    // `IsBtlTargetSetOk`.
    void add_battler_or_summoner(int idx) {
        const int target = is_summoned(app_, idx) ? int{app_.btl_master_idx[idx]} : idx;
        if (is_battler(target)) found_.push_back(target);
    }

    // Walks the party's areas only. The actor is left out even if its own area qualifies.
    void add_neighbours(BattleArea area) {
        for (int neighbour_area = 0; neighbour_area < kPartyAreas; ++neighbour_area) {
            const int idx = BtlAreaChrGet(app_, neighbour_area);
            if (idx != action_.actor && IsBtlAreaRinsetu(area, neighbour_area)) add(idx);
        }
    }

    // There is no check for duplicates here, so this relies on `BtlAreaChrGet` naming a battler
    // for one area only. `battler_in_area` wouldn't do, since it finds a large enemy in each area
    // that it covers.
    void add_side(BattleArea area) {
        const int end = area < kFirstEnemyArea ? kFirstEnemyArea : kAreas;
        for (int i = first_area_of_side(area); i < end; ++i) add(BtlAreaChrGet(app_, i));
    }

    // Lays a shape from the table over the aimed area. The order of the offsets in the table
    // decides the order of the hits.
    void add_shape(BattleArea area, int range) {
        if (area < 0) return;
        const int width = GetAreaYMax(area), first_area = first_area_of_side(area);
        const int row = (area - first_area) / width, column = (area - first_area) % width;
        for (const AreaOffset offset :
             GDAT::skillTargetCheckAreaTbl[SkillTargetCheckAreaTblIdxGet(range)]) {
            const int y = row + offset.row, x = column + offset.column;
            // Row and column are checked separately, so that a shape can't wrap into the next row.
            // With rows of 3, area 5 is row 1, column 2; one column further is x = 3, which is
            // dropped instead of becoming area 6 in row 2.
            if (y < 0 || y >= kAreaRows || x < 0 || x >= width) continue;
            const int idx = battler_in_area(app_, first_area + y * width + x);
            if (!std::ranges::count(found_, idx)) add(idx);  // large enemies cover several areas
        }
    }

  public:
    TargetCollector(const GameLib& app, const Action& action) : app_(app), action_(action) {}

    // The results stay in `found_`, so a second call on the same object would add to those of the
    // first. Use a new collector for each query.
    std::vector<int> collect(BattleArea area, int range) {
        switch (range) {
            case range_code::single:
            case range_code::self:
                add(battler_in_area(app_, area));
                break;
            case range_code::single_or_summoner:
                add_battler_or_summoner(battler_in_area(app_, area));
                break;
            case range_code::neighbours:
                if (area < kFirstEnemyArea) add_neighbours(area);
                break;
            case range_code::side:
                add_side(area);
                break;
            case range_code::everyone:
            case range_code::front_rows:
                // Goes by battler index instead of area, so a large enemy is added once and both
                // sides are included.
                for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
                    if (range == range_code::everyone || is_in_front_row(app_, idx)) add(idx);
                }
                break;
            // Every other range is a shape; codes unknown to `SkillTargetCheckAreaTblIdxGet`
            // become a column.
            default:
                add_shape(area, range);
        }
        return found_;
    }
};

// Draws among all indexes of the side of `target` until one has HP. With first = 4 and end = 7, a
// draw of 8 gives 4 + 8 % 3 = 6. The check `first < end` prevents a division by zero on an empty
// side.
int random_battler_on_side(GameLib& app, int target) {
    const int first = BtlTargetGroupStartGet(app, target), end = BtlTargetGroupEndGet(app, target);
    for (int tries = 0; tries < kMaxTries && first < end; ++tries) {
        const int idx = first + srnd(app) % (end - first);
        if (app.btl_chr_hp[idx] > 0) return idx;
    }
    srnd(app);  // a fixed choice uses up a random number, too
    return GetFastTargetIdx(app, first, end);
}

int random_battler_in_front_row(GameLib& app, int target) {
    // This count uses `btl_chr_hp_write`, but the loop below tests `btl_chr_hp`. The two can
    // differ, so the loop needs its limit even if the count isn't zero.
    if (GetForwardChrValue(app) == 0) return random_battler_on_side(app, target);
    for (int tries = 0; tries < kMaxTries; ++tries) {
        const int idx = srnd(app) % app.btl_ply_max;
        const int area = app.btl_chr_area[idx];
        if (app.btl_chr_hp[idx] > 0 && area >= 0 && area < kPartyColumns) return idx;
    }
    srnd(app);  // a fixed choice uses up a random number, too
    // The fixed choice ignores rows: it can be a member further back.
    return GetFastTargetIdx(app, 0, app.btl_ply_max);
}

// The party is searched by index, the enemies by area. If nobody on the side has HP, `target` is
// returned unchanged.
int first_living_battler_on_side(const GameLib& app, int target) {
    if (IsBtlChr(app, target)) {
        const int idx = GetFastTargetIdx(app, 0, app.btl_ply_max);
        // `GetFastTargetIdx` also returns an index when nobody has HP, so the HP must be tested
        // again.
        return app.btl_chr_hp[idx] > 0 ? idx : target;
    }
    for (int area = kFirstEnemyArea; area < kAreas; ++area) {
        const int idx = BtlEmyAreaIdxGet(app, area);
        if (is_battler(idx) && app.btl_chr_hp[idx] > 0) return idx;
    }
    return target;
}

/// Whether a range covers only the area at which it is aimed. Also true if there is no range (-1).
bool covers_one_area(int range) {
    return range < 0 || range == range_code::single || range == range_code::single_or_summoner ||
           range == range_code::self;
}

}  // namespace

void BtlTargetReset(GameLib& app) {
    // Clears only the used slots, so the count may be set to zero only afterwards.
    std::fill_n(app.btl_tag_set_tbl.begin(), app.tag_set_idx_max, std::int16_t{-1});
    app.tag_set_idx_max = 0;
    app.reflect_cnt = app.reflect_cnt_keep = 0;
}

// Puts a battler into the first free slot. The same battler can be entered repeatedly, once for
// each hit. If the table is full, nothing is stored, but `idx` is still returned, so the result
// doesn't show whether there was room.
int BtlTargetSet(GameLib& app, BattlerIndex idx) {
    if (idx == -1) return -1;
    auto& targets = app.btl_tag_set_tbl;
    const auto free = std::ranges::find(targets, -1);
    if (free == targets.end()) return idx;
    *free = static_cast<std::int16_t>(idx);
    const auto used = static_cast<std::int16_t>(free - targets.begin() + 1);
    // The count is the end of the used part, not the number of entries. If slot 1 of 3 used slots
    // is free, filling it gives `used` = 2, and the count must stay 3.
    app.tag_set_idx_max = std::max(app.tag_set_idx_max, used);
    return idx;
}

std::vector<int> battlers_in_range(const GameLib& app, const Action& action, BattleArea area,
                                   int range) {
    return TargetCollector(app, action).collect(area, range);
}

void BtlTargetSetRange(GameLib& app, BattleArea area, int range) {
    Action action = current_action(app);
    // Must be set before collecting, because the actor is left out of its neighbours and the
    // action is passed to `IsBtlTargetSetOk`. During a counterattack, it's the one who strikes
    // back.
    action.actor = BtlAttackChrIdxGet(app);
    const int actual_range = BtlAttackRangeChangeCheck(app, action.actor, range);
    app.btlTagRange = static_cast<std::int16_t>(actual_range);
    for (const int idx : battlers_in_range(app, action, area, actual_range)) BtlTargetSet(app, idx);
}

bool IsBtlTargetSetChr(const GameLib& app, BattlerIndex idx) {
    const auto end = app.btl_tag_set_tbl.begin() + app.tag_set_idx_max;
    return std::find(app.btl_tag_set_tbl.begin(), end, idx) != end;
}

// Keeps the order of first appearance and skips free slots: 4, 6, 4, -1, 5 becomes 4, 6, 5.
std::vector<int> unique_targets(const GameLib& app) {
    std::vector<int> targets;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx != -1 && std::ranges::count(targets, idx) == 0) targets.push_back(idx);
    }
    return targets;
}

int BtlTargetCountGet(const GameLib& app) { return static_cast<int>(unique_targets(app).size()); }

BattlerIndex BtlAttackChrIdxGet(const GameLib& app) {
    return app.other_flg & action_flag::counterattack ? app.btl_act_chr_idx
                                                      : int{acting_battler(app)};
}

int BtlAttackRangeChangeCheck(const GameLib& app, int actor, int range) {
    // For a normal attack by a party member, the range passed in is ignored.
    const bool has_own_range = app.btl_com_dat == command::attack && IsBtlChr(app, actor);
    return has_own_range ? BtlNormalAttackRangeGet(app, actor) : range;
}

int SkillTargetCheckAreaTblIdxGet(int range) {
    // The values are indexes into `GDAT::skillTargetCheckAreaTbl` and must match its order.
    enum Shape {
        column = 0,  // from the aimed area to the back
        two_columns = 1,
        row = 2,
        two_rows = 3,
        cross = 4,
        diagonal_cross = 5,
        pair_in_row = 6,
        pair_in_column = 7,
        block = 8,
        outer_columns = 9,
        outer_pairs = 12,
        long_cross = 13,
        ring = 15
    };
    switch (range) {
        case range_code::front_row:
        case range_code::middle_row:
        case range_code::back_row:
        case range_code::own_row:
        case range_code::row:
            return row;
        case range_code::two_front_rows:
        case range_code::two_rows:
            return two_rows;
        case range_code::two_columns:
            return two_columns;
        case range_code::outer_columns:
            return outer_columns;
        case range_code::outer_pairs:
            return outer_pairs;
        case range_code::cross:
        case range_code::fixed_cross:
        case range_code::own_cross:
        // `TargetCollector` handles this range itself; the cross serves
        // `SkillTargetAreaWhetherSet`.
        case range_code::neighbours:
            return cross;
        case range_code::long_cross:
            return long_cross;
        case range_code::diagonal_cross:
            return diagonal_cross;
        case range_code::pair_in_row:
            return pair_in_row;
        case range_code::pair_in_column:
            return pair_in_column;
        case range_code::block:
            return block;
        case range_code::ring:
            return ring;
        default:
            return column;
    }
}

// Marks the covered areas whether or not anyone stands there. Here, `area` counts from the start
// of its side, also for enemies. The enemies use only the first `areas` entries, and an area
// outside the side gives an array without marks.
std::array<bool, kPartyAreas> SkillTargetAreaWhetherSet(int range, BattleArea area,
                                                        bool is_party_side) {
    const int width = is_party_side ? kPartyColumns : kEnemyColumns, areas = width * kAreaRows;
    std::array<bool, kPartyAreas> covered{};
    if (area < 0 || area >= areas) return covered;
    // The result describes a single side, so both ranges fill it equally.
    if (range == range_code::side || range == range_code::everyone) {
        std::fill_n(covered.begin(), areas, true);
    } else if (range == range_code::front_rows) {
        std::fill_n(covered.begin(), width, true);
    } else if (covers_one_area(range)) {
        covered[area] = true;
    } else {
        for (const AreaOffset step :
             GDAT::skillTargetCheckAreaTbl[SkillTargetCheckAreaTblIdxGet(range)]) {
            const int row = area / width + step.row, column = area % width + step.column;
            if (row < 0 || row >= kAreaRows || column < 0 || column >= width) continue;
            covered[row * width + column] = true;
        }
    }
    return covered;
}

// Despite its name, this is the number of columns, which is the length of one row.
int GetAreaYMax(BattleArea area) { return area < kFirstEnemyArea ? kPartyColumns : kEnemyColumns; }

int BtlTargetGroupStartGet(const GameLib& app, int target) {
    return IsBtlChr(app, target) ? 0 : app.btl_ply_max;
}

// The end is exclusive. The party's indexes come first and the enemies' follow directly.
int BtlTargetGroupEndGet(const GameLib& app, int target) {
    return IsBtlChr(app, target) ? app.btl_ply_max : app.btl_chr_max;
}

// Returns `first` if nobody has HP or the span is empty, so callers that need a living battler
// must check the result.
BattlerIndex GetFastTargetIdx(const GameLib& app, int first, int end) {
    for (int idx = first; idx < end; ++idx) {
        if (app.btl_chr_hp[idx] > 0) return idx;
    }
    return first;
}

// Searches in the order of the areas and passes over opened chests. If nothing is left, it falls
// back to the first enemy index, whatever its HP.
BattlerIndex BtlEmyFastAreaTargetGet(const GameLib& app) {
    for (int area = kFirstEnemyArea; area < kAreas; ++area) {
        const int idx = BtlEmyAreaIdxGet(app, area);
        if (!is_battler(idx) || app.btl_chr_hp[idx] < 1) continue;
        if (!(app.btl_chr_flg[idx] & battler_flag::chest_opened)) return idx;
    }
    return app.btl_ply_max;
}

int GetForwardChrValue(const GameLib& app) {
    int count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        const int area = app.btl_chr_area[idx];
        count += app.btl_chr_hp_write[idx] > 0 && area >= 0 && area < kPartyColumns;
    }
    return count;
}

// A living target is kept, unless the front row is required and it stands behind. Random numbers
// are used only if a random replacement is needed.
BattlerIndex BtlChangeDeathTarget(GameLib& app, int target, TargetReplacement mode) {
    if (!is_battler(target)) return target;
    // Only the party has a front row that attacks can be limited to.
    const bool must_be_in_front = mode == TargetReplacement::front_row && IsBtlChr(app, target);
    const bool is_alive = app.btl_chr_hp[target] > 0;
    if (is_alive && (!must_be_in_front || is_in_front_row(app, target))) return target;
    if (must_be_in_front) return random_battler_in_front_row(app, target);
    return mode == TargetReplacement::first ? first_living_battler_on_side(app, target)
                                            : random_battler_on_side(app, target);
}

BattlerIndex BtlRandomChrGet(GameLib& app, BattleSide side) {
    const bool is_enemy_side = side == BattleSide::enemies;
    const int first = is_enemy_side ? app.btl_ply_max : 0;
    const int end = is_enemy_side ? app.btl_chr_max : app.btl_ply_max;
    const auto all_hp = app.btl_chr_hp_write.begin();
    // The loop below has no limit, so it must not start unless someone has HP. This also covers an
    // empty side, where the remainder would divide by zero.
    if (std::none_of(all_hp + first, all_hp + end, [](int hp) { return hp > 0; })) return -1;
    for (;;) {
        const int idx = first + srnd(app) % (end - first);
        if (app.btl_chr_hp_write[idx] > 0) return idx;
    }
}

// Counts the kinds of change, from 0 to 4, not their strength. With `agl_up`, `def_up` and
// `atk_down` set, the result is 1 for `down` and otherwise 2.
int BtlStatusUpDownCountGet(const GameLib& app, BattlerIndex idx, StatDirection direction) {
    constexpr int kRaised = ailment::agl_up | ailment::atk_up | ailment::def_up | ailment::mnd_up;
    constexpr int kLowered =
        ailment::agl_down | ailment::atk_down | ailment::def_down | ailment::mnd_down;
    const int bits =
        app.btl_chr_stat[idx] & (direction == StatDirection::down ? kLowered : kRaised);
    return std::popcount(static_cast<unsigned>(bits));
}

}  // namespace seirinki
