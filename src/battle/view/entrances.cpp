#include "battle/view/entrances.h"

#include "battle/positions.h"
#include "battle/view/models.h"
#include "battle/view/object_changes.h"
#include "effects/battle_effects.h"
#include "render/models.h"
#include "state/game_lib.h"

namespace seirinki {

void arrive_from(GameLib& app, BattlerNo battler, const Vec3& place) {
    constexpr int kFrames = 16;
    show_enemy_anew(app, battler);
    const Vec3 home = tag_pos_vec_get(app, battler);
    M_postTranslate2(app, BtlChrObjIdxGet(app, battler), place.x, place.y, place.z);
    BtlObjPositionChgReq(app, battler, home, kFrames);
}

void arrive_from_outside(GameLib& app, BattlerNo battler) {
    constexpr float kOutside = 11;
    arrive_from(app, battler, tag_pos_vec_get(app, battler) + Vec3(kOutside, 0, 0));
}

void rise(GameLib& app, BattlerNo battler, int wait) {
    constexpr int kFrames = 20;
    show_enemy_anew(app, battler);
    if (!IsBtlEffectDrawOk(app)) return;
    auto& size = app.btl_chr_scale[battler];
    const Vec3 whole(size[0], size[1], size[2]);
    size[1] = 0;  // where its growth begins
    M_postScale(app, BtlChrObjIdxGet(app, battler), whole.x, 0, whole.z);
    BtlObjScaleChgReq(app, battler, whole, kFrames, wait);
    size[1] = whole.y;
}

}  // namespace seirinki
