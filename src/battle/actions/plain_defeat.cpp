/*
 * Removes a fallen battler from the turn queue and updates the counters that `BtlRevivalSet` later
 * reverses; only enemies also give up their area.
 */
#include "battle/actions/plain_defeat.h"

#include "battle/actions/changes.h"
#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/timeline.h"
#include "state/game_lib.h"

namespace seirinki {

void BtlDeathSet(GameLib& app, int idx, Defeat) {
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 0;
    BtlChangeParameterClear(app, idx, true);
    BtlActQueTblIdxDelete(app, idx);
    ++app.btl_chr_death;
    if (IsBtlChr(app, idx)) {
        ++app.btl_ply_death;
        return;
    }
    app.btl_chr_flg[idx] |= mark::falls;
    --app.btl_emy_max;
    BtlEmyAreaDataDelete(app, idx);
    // A negative area makes `restore_enemy` skip occupying an area on revival.
    app.btl_chr_area[idx] = -1;
}

}  // namespace seirinki
