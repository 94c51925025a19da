#include "battle/view/looked_at.h"

#include <algorithm>

#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_selection.h"
#include "battle/keys.h"
#include "battle/positions.h"
#include "platform/sound.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// On the model of the one who is looked at.
class LookedAt : public rt::Component {
  public:
    bool now = false;
};

rt::Object* model_of(const GameLib& app, int idx) {
    return model_object(app, BtlChrObjIdxGet(app, idx));
}

}  // namespace

bool may_look_at_enemies(const GameLib& app) {
    return app.btl_pha == battle_phase::command && !app.btl_auto_flg && IsBtlCommandDraw(app);
}

int looked_at(const GameLib& app) {
    if (!may_look_at_enemies(app)) return -1;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const rt::Object* model = app.btl_chr_hp[idx] > 0 ? model_of(app, idx) : nullptr;
        const LookedAt* look = model ? model->get<LookedAt>() : nullptr;
        if (look && look->now) return idx;
    }
    return -1;
}

void look_at(GameLib& app, int enemy) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        rt::Object* model = model_of(app, idx);
        if (!model) continue;
        LookedAt* look = model->get<LookedAt>();
        if (!look && idx == enemy) look = &model->add<LookedAt>();
        if (look) look->now = idx == enemy;
    }
}

void look_at_next_enemy(GameLib& app) {
    int next = std::max(looked_at(app) + 1, int{app.btl_ply_max});
    while (next < app.btl_chr_max && app.btl_chr_hp[next] < 1) ++next;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    look_at(app, next < app.btl_chr_max ? next : -1);
}

void look_by_tap(GameLib& app) {
    if (!may_look_at_enemies(app) || !(app.joyOldOffTrg & key_bits(battle_key::enemy_figures)))
        return;
    const int enemy = BtlEmyAreaIdxGet(app, GetTapNearEmyArea(app));
    if (!IsBtlEnemy(app, enemy)) return;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    look_at(app, enemy == looked_at(app) ? -1 : enemy);
}

}  // namespace seirinki
