#include "battle/flow/battler_effects.h"

#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

int show_on_battler(GameLib& app, int number, int idx, const BattlerEffect& how) {
    if (!get(app, place::option_battle_effects)) return -1;
    efe_pos_set(app, idx);
    return effect_request_sub(app, {.number = number,
                                    .x = app.efe_pos[0] + how.aside,
                                    .y = app.efe_pos[1],
                                    .z = app.efe_pos[2],
                                    .battler = idx,
                                    .wait = how.wait,
                                    .primary = !how.silent,
                                    .aside = !how.waits});
}

}  // namespace seirinki
