#include "battle/view/run_up.h"

#include <algorithm>

#include "battle/positions.h"
#include "battle/view/object_changes.h"
#include "data/tables/battle_effects.h"
#include "data/tables/enemy_looks.h"
#include "effects/battle_effects.h"
#include "party/roster.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Whoever shoots, or is too large to run.
bool keeps_its_place(const GameLib& app, BattlerNo battler) {
    if (battler >= app.btl_ply_max) {
        return app.btl_chr_size[battler] > 1 ||
               !GDAT::btl_emy_atk_efe_dat[app.btl_chr_img_no[battler]].flash;
    }
    const int character = GetCharaID(app, battler);
    return character >= 0 && GDAT::mov_efe_no[character] == -1;
}

}  // namespace

void run_up(GameLib& app, int attacker, int target, int hit, bool beside_partner) {
    constexpr float kReach = 1.6f, kDotsInUnit = 60;
    const float nearer = beside_partner ? 1.5f : 0.1f;
    constexpr int kLongestRun = 16, kBlow = 6, kStays = 14, kWayBack = 14;
    if (attacker == target || !IsBtlEffectDrawOk(app) || keeps_its_place(app, attacker)) return;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, attacker));
    if (!model) return;
    const Vec3 home = tag_pos_vec_get(app, attacker), there = tag_pos_vec_get(app, target);
    const float beside = kReach + static_cast<float>(app.btl_chr_width[target]) / kDotsInUnit / 2;
    const float side = home.x > there.x ? 1 : -1;
    const Vec3 place(there.x + side * beside, home.y, there.z + nearer);
    const int run = std::clamp(hit - kBlow, 4, kLongestRun);
    BtlObjPositionChgReq(app, attacker, place, run, 0, Ease::out);
    BtlObjPositionChgReq(app, attacker, home, kWayBack, hit + kStays, Ease::out);
}

}  // namespace seirinki
