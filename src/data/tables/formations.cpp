#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

int formation_battle_cap(bool second_formation_unlocked, bool in_arena,
                         bool knows_first_formation) {
    if (in_arena && !knows_first_formation) return 20;
    return second_formation_unlocked ? 50 : 20;
}

int formation_battles_after_escape(int battles, bool second_formation_unlocked,
                                   bool knows_first_formation) {
    if (!knows_first_formation) return std::min(battles, 19);
    return std::min(battles, formation_battle_cap(second_formation_unlocked, false, true));
}

}  // namespace seirinki
