#include "battle/view/run_up.h"

#include <algorithm>

#include "battle/positions.h"
#include "battle/view/object_changes.h"
#include "effects/battle_effects.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_lib.h"

namespace seirinki {

void run_up(GameLib& app, int attacker, int target, int hit) {
    constexpr float kReach = 1.6f, kDotsInUnit = 60, kNearer = 0.1f;
    constexpr int kLongestRun = 16, kBlow = 6, kStays = 14, kWayBack = 14;
    if (attacker == target || !IsBtlEffectDrawOk(app)) return;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, attacker));
    if (!model) return;
    const Vec3 home = tag_pos_vec_get(app, attacker), there = tag_pos_vec_get(app, target);
    const float beside = kReach + static_cast<float>(app.btl_chr_width[target]) / kDotsInUnit / 2;
    const float side = home.x > there.x ? 1 : -1;
    const Vec3 place(there.x + side * beside, home.y, there.z + kNearer);
    const int run = std::clamp(hit - kBlow, 4, kLongestRun);
    BtlObjPositionChgReq(app, attacker, place, run, 0, Ease::out);
    BtlObjPositionChgReq(app, attacker, home, kWayBack, hit + kStays, Ease::out);
}

}  // namespace seirinki
