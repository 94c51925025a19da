#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

namespace {

/// The number of won battles that teach a character the first and the second formation.
constexpr int kFirstFormationBattles = 20, kSecondFormationBattles = 50;

/// Returns the highest useful number of won battles.
int max_battles(bool second_formation_unlocked) {
    return second_formation_unlocked ? kSecondFormationBattles : kFirstFormationBattles;
}

}  // namespace

int formation_battle_cap(bool second_formation_unlocked, bool in_arena,
                         bool knows_first_formation) {
    if (in_arena && !knows_first_formation) return kFirstFormationBattles;
    return max_battles(second_formation_unlocked);
}

int formation_battles_after_escape(int battles, bool second_formation_unlocked,
                                   bool knows_first_formation) {
    // The last battle for the first formation has to be won.
    const int limit =
        knows_first_formation ? max_battles(second_formation_unlocked) : kFirstFormationBattles - 1;
    return std::min(battles, limit);
}

}  // namespace seirinki
