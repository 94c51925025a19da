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

/// A group of enemies that is being filled up with special enemies.
struct EnemyGroup {
    std::vector<std::int16_t>& members;
    int kind_count;  ///< each special enemy counts as a kind of its own

    bool is_full() const {
        constexpr int kMaxKinds = 4;
        return members.size() >= kEnemyBattlers || kind_count >= kMaxKinds;
    }
};

int choose_ore(GameLib&, int kind) { return kFirstSpecialEnemy + kind; }

/// Makes `tries` attempts to add an enemy of one kind, each with a probability of `chance` percent.
void add_random_enemies(GameLib& app, EnemyGroup& group, int tries, int chance, int best_kind,
                        int (*choose_enemy)(GameLib&, int)) {
    for (int i = 0; i < tries; ++i) {
        if (group.members.size() >= kEnemyBattlers || srnd(app) % 100 >= chance) continue;
        group.members.push_back(static_cast<std::int16_t>(choose_enemy(app, best_kind)));
        ++group.kind_count;
    }
}

void add_chests(GameLib& app, EnemyGroup& group, int chance) {
    const int best_kind = haichi_kibako_idx(app, ObjectCount::random);
    if (best_kind < 0) return;
    add_random_enemies(app, group, app.emy_takara_num, chance, best_kind, BtlEmyHakoNoGet);
}

void add_rocks(GameLib& app, EnemyGroup& group, int chance) {
    const int best_kind = haichi_iwa_idx(app, ObjectCount::random);
    if (best_kind < 0) return;
    add_random_enemies(app, group, app.emy_iwa_num, chance, best_kind, BtlEmyIwaNoGet);
}

void add_ore(GameLib& app, EnemyGroup& group) {
    constexpr int kChance = 10;
    const int kind = haichi_metal_idx(app, ObjectCount::random);
    if (kind < 0) return;
    add_random_enemies(app, group, app.emy_metal_num, kChance, kind, choose_ore);
}

}  // namespace

void add_special_enemies(GameLib& app, std::vector<std::int16_t>& members) {
    constexpr int kBaseChance = 15;
    const int chest_chance =
        kBaseChance + soubi_kouka_chk(app, kAllMembers, GearEffect::chest_chance);
    const int rock_chance =
        kBaseChance + soubi_kouka_chk(app, kAllMembers, GearEffect::rock_chance);
    // A monster that is alone stays alone, unless the party's equipment guarantees a chest or rock.
    const bool has_several = members.size() > 1;
    const bool can_add_chests = has_several || chest_chance >= 100,
               can_add_rocks = has_several || rock_chance >= 100;
    const std::set kinds(members.begin(), members.end());

    EnemyGroup group{members, static_cast<int>(kinds.size())};
    if (can_add_chests && !group.is_full()) add_chests(app, group, chest_chance);
    if (!can_add_rocks) return;
    if (!group.is_full()) add_rocks(app, group, rock_chance);
    // Ore never joins a monster that is still alone.
    if (!group.is_full() && members.size() > 1) add_ore(app, group);
}

}  // namespace seirinki
