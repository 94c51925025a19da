/*
 * Manages the encounter rate and the gauge of the statue in the party's area, and arranges the
 * battles that a lure starts. Rate and gauge share the index from `GetMayoseIdx`.
 * `MayoseBattleSet` only stores the enemy group and a request in the save. The price is taken
 * afterwards by `pay_for_lure`, and only for a battle that was won.
 */
#include "activities/magic_statue.h"

#include <algorithm>

#include "activities/purchase.h"
#include "battle/flow/battle_series.h"
#include "data/tables/encounters.h"
#include "field/map/encounters.h"
#include "platform/purse.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFullGauge = 100;

bool is_gauge_full(const GameLib& app) {
    return get(app, saved::lure_gauge[GetMayoseIdx(app)]) >= kFullGauge;
}

/// Returns the group of enemies that a lure summons.
int lured_group(GameLib& app, LureKind kind) {
    if (kind != LureKind::rare)
        return GetMapMonsterGroup(app, std::max(0, int{statue_encounter_area(app)}));
    // The first group of rare enemies. If lumps of ore can appear in the battles of this area, one
    // of the next groups is used instead.
    constexpr int kFirstRareGroup = 315;
    // An index of 0 or below gives group 315 and an index of 2 gives 317, but never more than
    // `kLastPreciousLure`.
    return std::clamp(kFirstRareGroup + haichi_metal_idx(app, ObjectCount::maximum),
                      kFirstRareGroup, kLastPreciousLure);
}

}  // namespace

int GetMayoseIdx(const GameLib& app) {
    constexpr int kStatueCell = 0;
    const int area = statue_encounter_area(app);
    // A negative area or table entry falls back to 0, so callers can use the result as an index
    // without a check.
    return area < 0 ? 0 : std::max(0, GDAT::mayose_table[area][kStatueCell]);
}

std::vector<int> GetMayoseLvTbl(const GameLib& app) {
    // 0 = no monsters, 1 = half, 2 = normal, 3 = double, 4 = triple
    if (is_gauge_full(app)) return {0, 1, 2, 3, 4};
    return {1, 2, 3};
}

int GetMayoseLv(const GameLib& app) {
    constexpr int kMaxLureLevel = 4;
    // `SetMayoseLv` stores any number, so the range is enforced here: a stored 7 reads as 4.
    return std::clamp(get(app, saved::lure_encounter_rate[GetMayoseIdx(app)]), 0, kMaxLureLevel);
}

void SetMayoseLv(GameLib& app, int level) {
    set(app, saved::lure_encounter_rate[GetMayoseIdx(app)], level);
}

bool IsMayoseGaugeOpen(GameLib& app) {
    // A gauge that is already full returns false, so the opening is reported only by the call that
    // fills it.
    if (get(app, saved::requested_feature) != feature::full_lure || is_gauge_full(app))
        return false;
    set(app, saved::lure_gauge[GetMayoseIdx(app)], kFullGauge);
    return true;
}

bool IsMayoseBattleOK(const GameLib& app, LureKind kind) {
    return kind == LureKind::nearby || kakin_dat_get(app) >= kPreciousLurePrice;
}

void MayoseBattleSet(GameLib& app, LureKind kind) {
    set(app, saved::chain_group, lured_group(app, kind));
    set(app, saved::lure_battle_requested, 1);
}

void pay_for_lure(GameLib& app) {
    const int price = active_lure_price(app);
    // Leaves before a transaction is opened if there is no price or no victory.
    if (!price || !app.btlWinFlg) return;
    Transaction transaction(app);
    kakin_dat_add(app, -price, kStoreLater);
    transaction.commit();
}

}  // namespace seirinki
