#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki {

int formation_battle_cap(int story, bool arena, bool knows_first) {
    if (arena && !knows_first) return 20;
    return story < 40 ? 20 : 50;
}

int formation_battles_after_escape(int battles, int story, bool knows_first) {
    if (!knows_first) return std::min(battles, 19);
    return std::min(battles, formation_battle_cap(story, false, true));
}

}  // namespace seirinki
