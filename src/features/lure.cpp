#include "features/lure.h"

#include <algorithm>

#include "data/tables/encounters.h"
#include "field/map/encounters.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFull = 100;

bool is_full(const GameLib& app) { return get(app, place::lure_gauge[GetMayoseIdx(app)]) >= kFull; }

}  // namespace

int GetMayoseIdx(const GameLib& app) {
    const int area = area_underfoot(app);
    return area < 0 ? 0 : std::max(0, GDAT::mayose_table[area][0]);
}

std::vector<int> GetMayoseLvTbl(const GameLib& app) {
    if (is_full(app)) return {0, 1, 2, 3, 4};
    return {1, 2, 3};
}

int GetMayoseLv(const GameLib& app) { return get(app, place::lure_level[GetMayoseIdx(app)]); }

void SetMayoseLv(GameLib& app, int level) { set(app, place::lure_level[GetMayoseIdx(app)], level); }

bool IsMayoseGaugeOpen(GameLib& app) {
    if (is_full(app)) return false;
    set(app, place::lure_gauge[GetMayoseIdx(app)], kFull);
    return true;
}

void MayoseBattleSet(GameLib& app) {
    set(app, place::chain_group, GetMapMonsterGroup(app, std::max(0, int{area_underfoot(app)})));
    set(app, place::lure_battle_asked, 1);
}

}  // namespace seirinki
