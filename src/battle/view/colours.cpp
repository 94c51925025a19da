/*
 * Applies one colour to a battler's model but passes only its alpha on to the shadow.
 */
#include "battle/view/colours.h"

#include "battle/positions.h"
#include "render/models.h"
#include "state/game_system.h"

namespace seirinki {

void g3d_col_set_chr_sub(GameLib& app, int idx, const Colour& colour) {
    g3d_col_set(app, BtlChrObjIdxGet(app, idx), colour);
    g3d_col_set(app, BtlChrObjIdxGetKage(app, idx), {1, 1, 1, colour.a});
    // An index out of range skips only this record, not the model calls above.
    if (idx >= 0 && idx < static_cast<int>(app.btl_chr_alpha_now.size())) {
        app.btl_chr_alpha_now[idx] = colour.a;
    }
}

}  // namespace seirinki
