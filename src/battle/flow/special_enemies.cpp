#include "battle/flow/special_enemies.h"

#include <set>

#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/result/chests.h"
#include "common/random.h"
#include "field/map/encounters.h"
#include "party/worn.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

int ore(GameLib&, int number) { return kFirstSpecialEnemy + number; }

/// Makes `tries` attempts to add an enemy of one kind, each with a probability of `chance` percent.
/// Returns how many enemies were added.
int add(GameLib& app, std::vector<std::int16_t>& members, int tries, int chance, int highest,
        int (*choose)(GameLib&, int)) {
    int came = 0;
    for (int i = 0; i < tries; ++i) {
        if (members.size() >= kEnemyBattlers || srnd(app) % 100 >= chance) continue;
        members.push_back(static_cast<std::int16_t>(choose(app, highest)));
        ++came;
    }
    return came;
}

}  // namespace

void add_special_enemies(GameLib& app, std::vector<std::int16_t>& members) {
    constexpr int kUsually = 15, kOreChance = 10, kMostKinds = 4;
    const int chests = kUsually + soubi_kouka_chk(app, -1, WornEffect::more_chests);
    const int rocks = kUsually + soubi_kouka_chk(app, -1, WornEffect::more_rocks);
    const bool several = members.size() > 1;
    auto kinds = static_cast<int>(std::set(members.begin(), members.end()).size());
    const auto full = [&] { return members.size() >= kEnemyBattlers || kinds >= kMostKinds; };

    if (full()) return;
    if (chests >= 100 || several) {
        const int highest = haichi_kibako_idx(app, Count::drawn);
        if (highest >= 0)
            kinds += add(app, members, app.emy_takara_num, chests, highest, BtlEmyHakoNoGet);
    }
    if (full() || (rocks < 100 && !several)) return;
    const int highest = haichi_iwa_idx(app, Count::drawn);
    if (highest >= 0) kinds += add(app, members, app.emy_iwa_num, rocks, highest, BtlEmyIwaNoGet);
    if (full() || members.size() < 2) return;
    const int number = haichi_metal_idx(app, Count::drawn);
    if (number >= 0) add(app, members, app.emy_metal_num, kOreChance, number, ore);
}

}  // namespace seirinki
