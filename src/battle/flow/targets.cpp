#include "battle/flow/targets.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <utility>

#include "battle/action.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTries = 99;

/// Returns the battler that is hit in an area. A large enemy is hit in every area that it covers.
int battler_on(const GameLib& app, AreaNo area) {
    return area < kPartyAreas ? BtlAreaChrGet(app, area) : BtlEmyAreaIdxGet(app, area);
}

bool stands_in_front(const GameLib& app, int idx) {
    return std::abs(app.btl_chr_area[idx] % kPartyAreas) < kPartyColumns;
}

/// Collects the battlers that an action reaches, in the order in which they are hit.
class Reached {
    const GameLib& app_;
    const Action& action_;
    std::vector<int> found_;

    void add(int idx) {
        if (is_battler(idx) && IsBtlTargetSetOk(app_, action_, idx)) found_.push_back(idx);
    }

    void add_supporter(int idx) {
        if (is_summoned(app_, idx)) idx = app_.btl_master_idx[idx];
        if (is_battler(idx)) found_.push_back(idx);
    }

    void add_neighbours(AreaNo area) {
        for (int near = 0; near < kPartyAreas; ++near) {
            const int idx = BtlAreaChrGet(app_, near);
            if (idx != action_.actor && IsBtlAreaRinsetu(area, near)) add(idx);
        }
    }

    void add_side(AreaNo area) {
        const int first = area < kPartyAreas ? 0 : kPartyAreas;
        const int end = area < kPartyAreas ? kPartyAreas : kAreas;
        for (int i = first; i < end; ++i) add(BtlAreaChrGet(app_, i));
    }

    void add_shape(AreaNo area, int range) {
        if (area < 0) return;
        const int width = GetAreaYMax(area), side = area < kPartyAreas ? 0 : kPartyAreas;
        const int row = (area - side) / width, column = (area - side) % width;
        for (const AreaOffset offset :
             GDAT::skillTargetCheckAreaTbl[SkillTargetCheckAreaTblIdxGet(range)]) {
            const int y = row + offset.row, x = column + offset.column;
            if (y < 0 || y >= kAreaRows || x < 0 || x >= width) continue;
            const int idx = battler_on(app_, side + y * width + x);
            if (!std::ranges::count(found_, idx)) add(idx);  // large enemies cover several areas
        }
    }

  public:
    Reached(const GameLib& app, const Action& action) : app_(app), action_(action) {}

    std::vector<int> around(AreaNo area, int range) {
        switch (range) {
            case range_code::one:
            case range_code::one_other:
                add(battler_on(app_, area));
                break;
            case range_code::supporter:
                add_supporter(battler_on(app_, area));
                break;
            case range_code::neighbours:
                if (area < kPartyAreas) add_neighbours(area);
                break;
            case range_code::side:
                add_side(area);
                break;
            case range_code::everybody:
            case range_code::front:
                for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
                    if (range == range_code::everybody || stands_in_front(app_, idx)) add(idx);
                }
                break;
            default:
                add_shape(area, range);
        }
        return found_;
    }
};

int random_of_side(GameLib& app, int target) {
    const int first = BtlTargetGroupStartGet(app, target), end = BtlTargetGroupEndGet(app, target);
    for (int tries = 0; tries < kTries && end > first; ++tries) {
        const int idx = first + srnd(app) % (end - first);
        if (app.btl_chr_hp[idx] > 0) return idx;
    }
    srnd(app);
    return GetFastTargetIdx(app, first, end);
}

int random_in_front(GameLib& app, int target) {
    if (GetForwardChrValue(app) == 0) return random_of_side(app, target);
    for (int tries = 0; tries < kTries; ++tries) {
        const int idx = srnd(app) % app.btl_ply_max;
        const int area = app.btl_chr_area[idx];
        if (app.btl_chr_hp[idx] > 0 && area >= 0 && area < kPartyColumns) return idx;
    }
    srnd(app);
    return GetFastTargetIdx(app, 0, app.btl_ply_max);
}

int first_standing(const GameLib& app, int target) {
    if (IsBtlChr(app, target)) {
        const int idx = GetFastTargetIdx(app, 0, app.btl_ply_max);
        return app.btl_chr_hp[idx] > 0 ? idx : target;
    }
    for (int area = kPartyAreas; area < kAreas; ++area) {
        const int idx = BtlEmyAreaIdxGet(app, area);
        if (is_battler(idx) && app.btl_chr_hp[idx] > 0) return idx;
    }
    return target;
}

}  // namespace

void BtlTargetReset(GameLib& app) {
    std::fill_n(app.btl_tag_set_tbl.begin(), app.tag_set_idx_max, std::int16_t{-1});
    app.tag_set_idx_max = 0;
    app.reflect_cnt = app.reflect_cnt_keep = 0;
}

int BtlTargetSet(GameLib& app, BattlerNo idx) {
    if (idx == -1) return -1;
    auto& targets = app.btl_tag_set_tbl;
    const auto free = std::ranges::find(targets, -1);
    if (free == targets.end()) return idx;
    *free = static_cast<std::int16_t>(idx);
    const auto used = static_cast<std::int16_t>(free - targets.begin() + 1);
    app.tag_set_idx_max = std::max(app.tag_set_idx_max, used);
    return idx;
}

std::vector<int> reached_by(const GameLib& app, const Action& action, AreaNo area, int range) {
    return Reached(app, action).around(area, range);
}

void BtlTargetSetRange(GameLib& app, AreaNo area, int range) {
    Action action = action_now(app);
    action.actor = BtlAttackChrIdxGet(app);
    range = BtlAttackRangeChangeCheck(app, action.actor, range);
    app.btlTagRange = static_cast<std::int16_t>(range);
    for (const int idx : reached_by(app, action, area, range)) BtlTargetSet(app, idx);
}

bool IsBtlTargetSetChr(const GameLib& app, BattlerNo idx) {
    const auto end = app.btl_tag_set_tbl.begin() + app.tag_set_idx_max;
    return std::find(app.btl_tag_set_tbl.begin(), end, idx) != end;
}

std::vector<int> targets_of(const GameLib& app) {
    std::vector<int> targets;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx != -1 && std::ranges::count(targets, idx) == 0) targets.push_back(idx);
    }
    return targets;
}

int BtlTargetCountGet(const GameLib& app) { return static_cast<int>(targets_of(app).size()); }

BattlerNo BtlAttackChrIdxGet(const GameLib& app) {
    return app.other_flg & action_mark::counterattack ? app.btl_act_chr_idx
                                                      : int{acting_battler(app)};
}

int BtlAttackRangeChangeCheck(const GameLib& app, int actor, int range) {
    const bool own = app.btl_com_dat == command::attack && IsBtlChr(app, actor);
    return own ? BtlNormalAttackRangeGet(app, actor) : range;
}

int SkillTargetCheckAreaTblIdxGet(int range) {
    constexpr int kShapes[] = {0, 0,  0, 2, 3, 2, 2, 0, 0, 9, 0, 2,  3, 12, 4,
                               4, 13, 4, 4, 6, 7, 8, 2, 0, 0, 0, 15, 5, 1};
    return range >= 0 && range < static_cast<int>(std::size(kShapes)) ? kShapes[range] : 0;
}

std::array<bool, kPartyAreas> SkillTargetAreaWhetherSet(int range, AreaNo area, bool party) {
    const int width = party ? kPartyColumns : kEnemyColumns, areas = width * kAreaRows;
    std::array<bool, kPartyAreas> covered{};
    if (area < 0 || area >= areas) return covered;
    if (range == range_code::side || range == range_code::everybody) {
        std::fill_n(covered.begin(), areas, true);
    } else if (range == range_code::front) {
        std::fill_n(covered.begin(), width, true);
    } else if (range <= range_code::one_other) {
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

int GetAreaYMax(AreaNo area) { return area < kPartyAreas ? kPartyColumns : kEnemyColumns; }

int BtlTargetGroupStartGet(const GameLib& app, int target) {
    return IsBtlChr(app, target) ? 0 : app.btl_ply_max;
}

int BtlTargetGroupEndGet(const GameLib& app, int target) {
    return IsBtlChr(app, target) ? app.btl_ply_max : app.btl_chr_max;
}

BattlerNo GetFastTargetIdx(const GameLib& app, int first, int end) {
    for (int idx = first; idx < end; ++idx) {
        if (app.btl_chr_hp[idx] > 0) return idx;
    }
    return first;
}

BattlerNo BtlEmyFastAreaTargetGet(const GameLib& app) {
    for (int area = kPartyAreas; area < kAreas; ++area) {
        const int idx = BtlEmyAreaIdxGet(app, area);
        if (!is_battler(idx) || app.btl_chr_hp[idx] < 1) continue;
        if (!(app.btl_chr_flg[idx] & mark::opened)) return idx;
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

BattlerNo BtlChangeDeathTarget(GameLib& app, int target, Instead mode) {
    if (!is_battler(target)) return target;
    const bool party = IsBtlChr(app, target);
    if (app.btl_chr_hp[target] > 0) {
        const bool keeps = mode != Instead::front_row || !party || stands_in_front(app, target);
        return keeps ? target : random_in_front(app, target);
    }
    switch (mode) {
        case Instead::first:
            return first_standing(app, target);
        case Instead::random:
            return random_of_side(app, target);
        case Instead::front_row:
            return party ? random_in_front(app, target) : random_of_side(app, target);
    }
    return target;
}

BattlerNo BtlRandomChrGet(GameLib& app, bool enemies) {
    const int first = enemies ? app.btl_ply_max : 0;
    const int end = enemies ? app.btl_chr_max : app.btl_ply_max;
    const auto shown = app.btl_chr_hp_write.begin();
    if (std::none_of(shown + first, shown + end, [](int hp) { return hp > 0; })) return -1;
    for (;;) {
        const int idx = first + srnd(app) % (end - first);
        if (app.btl_chr_hp_write[idx] > 0) return idx;
    }
}

int BtlStatusUpDownCountGet(const GameLib& app, BattlerNo idx, bool lowered) {
    constexpr int kRaised = ailment::agl_up | ailment::atk_up | ailment::def_up | ailment::mnd_up;
    constexpr int kLowered =
        ailment::agl_down | ailment::atk_down | ailment::def_down | ailment::mnd_down;
    const int bits = app.btl_chr_stat[idx] & (lowered ? kLowered : kRaised);
    return std::popcount(static_cast<unsigned>(bits));
}

}  // namespace seirinki
