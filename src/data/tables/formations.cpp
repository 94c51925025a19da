#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

int formation_battle_cap(bool second_unlocked, bool in_arena, bool knows_first) {
    if (in_arena && !knows_first) return 20;
    return second_unlocked ? 50 : 20;
}

int formation_battles_after_escape(int battles, bool second_unlocked, bool knows_first) {
    if (!knows_first) return std::min(battles, 19);
    return std::min(battles, formation_battle_cap(second_unlocked, false, true));
}

}  // namespace seirinki
