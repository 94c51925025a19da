#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

namespace {

/// The number of won battles that teach a character the first and the second formation.
constexpr int kFirstFormationBattles = 20, kSecondFormationBattles = 50;

}  // namespace

int formation_battle_cap(bool second_formation_unlocked, bool in_arena,
                         bool knows_first_formation) {
    if (in_arena && !knows_first_formation) return kFirstFormationBattles;
    return second_formation_unlocked ? kSecondFormationBattles : kFirstFormationBattles;
}

int formation_battles_after_escape(int battles, bool second_formation_unlocked,
                                   bool knows_first_formation) {
    if (!knows_first_formation) return std::min(battles, kFirstFormationBattles - 1);
    return std::min(battles, formation_battle_cap(second_formation_unlocked, false, true));
}

}  // namespace seirinki
