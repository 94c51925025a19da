/*
 * Lets the player choose, by tapping, which enemy the caption describes while a command is being
 * selected. The choice is stored on the enemy's model, as an Inspection whose frame counter is
 * above 0. handle_enemy_taps counts it down and reads new taps, inspect_enemy moves or clears the
 * mark, and tapped_enemy and described_enemy read it.
 */
#include "battle/view/inspected_enemy.h"

#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/keys.h"
#include "battle/positions.h"
#include "battle/view/caption.h"
#include "platform/sound.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Marks the model of the enemy that was tapped.
class Inspection : public rt::Component {
  public:
    int frames = 0;  ///< remaining frames for which the caption describes the enemy
};

Inspection* inspection_of(const GameLib& app, int idx) {
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    return model ? model->get<Inspection>() : nullptr;
}

}  // namespace

bool can_inspect_enemies(const GameLib& app) {
    return app.btl_pha == battle_phase::command && !app.btl_auto_flg && IsBtlCommandDraw(app);
}

int tapped_enemy(const GameLib& app) {
    if (!can_inspect_enemies(app)) return -1;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // A mark on an enemy without HP is ignored, so described_enemy falls back to the initial
        // target.
        const Inspection* inspection = app.btl_chr_hp[idx] > 0 ? inspection_of(app, idx) : nullptr;
        if (inspection && inspection->frames > 0) return idx;
    }
    return -1;
}

int described_enemy(const GameLib& app) {
    if (const int tapped = tapped_enemy(app); tapped >= 0) return tapped;
    if (!can_inspect_enemies(app) || is_message_visible(app)) return -1;
    return initial_enemy_target(app);
}

void inspect_enemy(GameLib& app, int enemy) {
    constexpr int kFrames = 480;
    // Resetting every counter first keeps at most one enemy marked. tapped_enemy relies on this,
    // because it returns the first match.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (Inspection* inspection = inspection_of(app, idx)) inspection->frames = 0;
    }
    rt::Object* model = enemy < 0 ? nullptr : model_object(app, BtlChrObjIdxGet(app, enemy));
    if (!model) return;
    Inspection* inspection = inspection_of(app, enemy);
    if (!inspection) inspection = &model->add<Inspection>();
    inspection->frames = kFrames;
}

void handle_enemy_taps(GameLib& app) {
    // This is -1 whenever enemies can't be inspected, so the countdown pauses then and goes on
    // when the player can choose again.
    const int current = tapped_enemy(app);
    if (current >= 0) {
        int& remaining_frames = inspection_of(app, current)->frames;
        --remaining_frames;
        if (remaining_frames == 0 || is_back_pressed(app)) return inspect_enemy(app, kNoBattler);
    }
    if (!can_inspect_enemies(app) || !(app.joyOldOffTrg & key_bits(battle_key::enemy_figures)))
        return;
    const int area = GetTapNearEmyArea(app);
    const int enemy = area < 0 ? -1 : int{BtlEmyAreaIdxGet(app, area)};
    if (enemy < 0 || !IsBtlEnemy(app, enemy)) return;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    // A second tap on the described enemy ends the description, but the enemy is still remembered
    // as the target below.
    inspect_enemy(app, enemy == current ? kNoBattler : enemy);
    remember_target(app, enemy, app.btl_chr_area[enemy]);
    app.target_tapped = true;
}

}  // namespace seirinki
