#include "party/boosts.h"

#include "data/engine/boosts.h"
#include "state/save_map.h"

namespace seirinki {

int CheatValueGet(const GameLib& app, Cheat cheat) {
    const Boost boost = SYSDAT::himitu_tbl[static_cast<int>(cheat)];
    return get(app, place::sys_byte(boost.chosen)) * boost.value;
}

}  // namespace seirinki
