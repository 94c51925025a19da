#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

int formation_battle_cap(bool second_open, bool arena, bool knows_first) {
    if (arena && !knows_first) return 20;
    return second_open ? 50 : 20;
}

int formation_battles_after_escape(int battles, bool second_open, bool knows_first) {
    if (!knows_first) return std::min(battles, 19);
    return std::min(battles, formation_battle_cap(second_open, false, true));
}

}  // namespace seirinki
