/*
 * Keeps track of the enemy that the player tapped while choosing a command, and tells which enemy
 * the caption should describe. The mark is a LookedAt on the enemy's model, valid while its
 * counter is above 0. look_by_tap runs the countdown and turns taps into calls of look_at, and
 * told_about falls back to the first target if nothing is marked.
 */
#include "battle/view/looked_at.h"

#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/keys.h"
#include "battle/positions.h"
#include "battle/view/texts.h"
#include "platform/sound.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Marks the model of the enemy that was tapped.
class LookedAt : public rt::Component {
  public:
    int frames = 0;  ///< remaining frames for which the caption describes the enemy
};

LookedAt* look_on(const GameLib& app, int idx) {
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    return model ? model->get<LookedAt>() : nullptr;
}

}  // namespace

bool may_look_at_enemies(const GameLib& app) {
    return app.btl_pha == battle_phase::command && !app.btl_auto_flg && IsBtlCommandDraw(app);
}

int looked_at(const GameLib& app) {
    if (!may_look_at_enemies(app)) return -1;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const LookedAt* look = app.btl_chr_hp[idx] > 0 ? look_on(app, idx) : nullptr;
        if (look && look->frames > 0) return idx;
    }
    return -1;
}

int told_about(const GameLib& app) {
    if (const int tapped = looked_at(app); tapped >= 0) return tapped;
    // A message takes precedence over the default description, but not over an enemy that was
    // tapped.
    if (!may_look_at_enemies(app) || says_something(app)) return -1;
    return first_target(app);
}

void look_at(GameLib& app, int enemy) {
    constexpr int kFrames = 480;
    // One pass marks the chosen enemy and resets the others, so at most one counter is above 0.
    // With -1, no index matches and all marks are cleared.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        LookedAt* look = look_on(app, idx);
        rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
        if (!look && idx == enemy && model) look = &model->add<LookedAt>();
        if (look) look->frames = idx == enemy ? kFrames : 0;
    }
}

void look_by_tap(GameLib& app) {
    const int now = looked_at(app);
    // look_on can't return null here, because looked_at has just found the component. A counter
    // set to 480 reaches 0 in the 480th countdown.
    if (now >= 0 && (asks_back(app) || --look_on(app, now)->frames == 0)) return look_at(app, -1);
    if (!may_look_at_enemies(app) || !(app.joyOldOffTrg & key_bits(battle_key::enemy_figures)))
        return;
    const int area = GetTapNearEmyArea(app);
    const int enemy = area < 0 ? -1 : int{BtlEmyAreaIdxGet(app, area)};
    // A tap beside the enemies leaves the current description as it is.
    if (enemy < 0 || !IsBtlEnemy(app, enemy)) return;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    look_at(app, enemy == now ? -1 : enemy);
    remember_aim(app, enemy, app.btl_chr_area[enemy]);
    app.target_tapped = true;
}

}  // namespace seirinki
