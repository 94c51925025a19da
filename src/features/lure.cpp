#include "features/lure.h"

#include <algorithm>

#include "battle/flow/chains.h"
#include "data/tables/encounters.h"
#include "features/purchase.h"
#include "field/map/encounters.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFull = 100;

bool is_full(const GameLib& app) { return get(app, place::lure_gauge[GetMayoseIdx(app)]) >= kFull; }

}  // namespace

int GetMayoseIdx(const GameLib& app) {
    const int area = area_of_statue(app);
    return area < 0 ? 0 : std::max(0, GDAT::mayose_table[area][0]);
}

std::vector<int> GetMayoseLvTbl(const GameLib& app) {
    if (is_full(app)) return {0, 1, 2, 3, 4};
    return {1, 2, 3};
}

int GetMayoseLv(const GameLib& app) {
    constexpr int kHighest = 4;
    return std::clamp(get(app, place::lure_level[GetMayoseIdx(app)]), 0, kHighest);
}

void SetMayoseLv(GameLib& app, int level) { set(app, place::lure_level[GetMayoseIdx(app)], level); }

bool IsMayoseGaugeOpen(GameLib& app) {
    // `feature_kind` of the statues that unlock all encounter rates (`@feature lure` in scripts).
    constexpr int kOpensAll = 12;
    if (get(app, place::feature_kind) != kOpensAll || is_full(app)) return false;
    set(app, place::lure_gauge[GetMayoseIdx(app)], kFull);
    return true;
}

bool IsMayoseBattleOK(const GameLib& app, Lured who) {
    return who == Lured::nearby || kakin_dat_get(app) >= kPreciousLurePrice;
}

void MayoseBattleSet(GameLib& app, Lured who) {
    // The first group of rare enemies. If lumps of ore can appear in the battles of this area, one
    // of the next groups is used instead.
    constexpr int kRare = 315;
    const int group =
        who == Lured::rare
            ? std::clamp(kRare + haichi_metal_idx(app, Count::most), kRare, kLastPreciousLure)
            : int{GetMapMonsterGroup(app, std::max(0, int{area_of_statue(app)}))};
    set(app, place::chain_group, group);
    set(app, place::lure_battle_asked, 1);
}

void pay_for_lure(GameLib& app) {
    const int price = price_of_lure(app);
    if (!price || !app.btlWinFlg) return;
    Purchase purchase(app);
    kakin_dat_add(app, -price, false);
    purchase.keep();
}

}  // namespace seirinki
