/*
 * Looks up a boost's row by its id and multiplies its saved level by its value.
 */
#include "party/boosts.h"

#include "data/engine/boosts.h"
#include "state/save_layout.h"

namespace seirinki {

int CheatValueGet(const GameLib& app, Cheat cheat) {
    // The order of `Cheat` has to match the rows of this table.
    const Boost boost = SYSDAT::himitu_tbl[static_cast<int>(cheat)];
    return get(app, saved::sys_byte(boost.level_byte)) * boost.value;
}

}  // namespace seirinki
