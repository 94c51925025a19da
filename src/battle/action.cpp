/*
 * Copies the running action's values from the battle state into an `Action`, which later changes
 * don't affect.
 */
#include "battle/action.h"

#include "battle/flow/battlers.h"
#include "state/game_lib.h"

namespace seirinki {

Action current_action(const GameLib& app) {
    return {.actor = acting_battler(app),
            .command = app.btl_com_dat,
            .skill = app.selectSkillIdx,
            .target_count = app.tag_set_idx_max};
}

}  // namespace seirinki
