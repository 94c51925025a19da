#include "battle/action.h"

#include "battle/flow/battlers.h"
#include "state/game_lib.h"

namespace seirinki {

Action current_action(const GameLib& app) {
    return {acting_battler(app), app.btl_com_dat, app.selectSkillIdx, app.tag_set_idx_max};
}

}  // namespace seirinki
