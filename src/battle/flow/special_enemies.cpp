#include "battle/flow/special_enemies.h"

#include <set>

#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/result/chests.h"
#include "common/random.h"
#include "field/map/encounters.h"
#include "party/equipped_gear.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

int choose_ore(GameLib&, int kind) { return kFirstSpecialEnemy + kind; }

/// Makes `tries` attempts to add an enemy of one kind, each with a probability of `chance` percent.
/// Returns how many enemies were added.
int add_random_enemies(GameLib& app, std::vector<std::int16_t>& members, int tries, int chance,
                       int best_kind, int (*choose_enemy)(GameLib&, int)) {
    int added = 0;
    for (int i = 0; i < tries; ++i) {
        if (members.size() >= kEnemyBattlers || srnd(app) % 100 >= chance) continue;
        members.push_back(static_cast<std::int16_t>(choose_enemy(app, best_kind)));
        ++added;
    }
    return added;
}

}  // namespace

void add_special_enemies(GameLib& app, std::vector<std::int16_t>& members) {
    constexpr int kBaseChance = 15, kOreChance = 10, kMaxKinds = 4;
    const int chest_chance =
        kBaseChance + soubi_kouka_chk(app, kAllMembers, GearEffect::chest_chance);
    const int rock_chance =
        kBaseChance + soubi_kouka_chk(app, kAllMembers, GearEffect::rock_chance);
    // A monster that is alone stays alone, unless the party's equipment guarantees a chest or rock.
    const bool has_several = members.size() > 1;
    const bool can_add_chests = has_several || chest_chance >= 100,
               can_add_rocks = has_several || rock_chance >= 100;
    auto kind_count = static_cast<int>(std::set(members.begin(), members.end()).size());
    // Each added enemy counts as another kind.
    const auto is_full = [&] {
        return members.size() >= kEnemyBattlers || kind_count >= kMaxKinds;
    };

    if (is_full()) return;
    if (can_add_chests) {
        const int best_kind = haichi_kibako_idx(app, ObjectCount::random);
        if (best_kind >= 0)
            kind_count += add_random_enemies(app, members, app.emy_takara_num, chest_chance,
                                             best_kind, BtlEmyHakoNoGet);
    }
    if (is_full() || !can_add_rocks) return;
    const int best_kind = haichi_iwa_idx(app, ObjectCount::random);
    if (best_kind >= 0)
        kind_count += add_random_enemies(app, members, app.emy_iwa_num, rock_chance, best_kind,
                                         BtlEmyIwaNoGet);
    if (is_full() || members.size() < 2) return;
    const int ore_kind = haichi_metal_idx(app, ObjectCount::random);
    if (ore_kind >= 0)
        add_random_enemies(app, members, app.emy_metal_num, kOreChance, ore_kind, choose_ore);
}

}  // namespace seirinki
