/*
 * Turns effects on battlers into effect requests, unless the player's option suppresses them.
 */
#include "battle/flow/battler_effects.h"

#include <utility>

#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

int show_battler_effect(GameLib& app, int effect, int idx, const BattlerEffectOptions& options) {
    if (!get(app, saved::option_battle_effects)) return -1;
    return request_effect_on(app, idx,
                             {.effect_id = effect,
                              .x = options.left_offset,
                              .wait = options.wait,
                              .is_primary = !options.is_secondary,
                              .in_background = !options.blocks_battle});
}

void show_haste_effect(GameLib& app, int idx, int wait) {
    // The exchange returns the old flag and sets it, so the first call is primary and later ones
    // are secondary while it stays set. This happens even if effects are off.
    show_battler_effect(app, kEffectHastened, idx,
                        {.wait = wait, .is_secondary = std::exchange(app.kasokuEfeReqFlg, true)});
}

}  // namespace seirinki
