#include "battle/flow/battler_effects.h"

#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

int show_on_battler(GameLib& app, int number, int idx, const BattlerEffect& how) {
    if (!get(app, place::option_battle_effects)) return -1;
    return request_effect_on(app, idx,
                             {.number = number,
                              .x = how.aside,
                              .wait = how.wait,
                              .primary = !how.silent,
                              .aside = !how.waits});
}

}  // namespace seirinki
