#include "field/actors/autosave.h"

#include <algorithm>

#include "platform/saves.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Start values of `game_q_save_wait`, the countdown to the automatic save: after a scene, and
/// after each step.
constexpr int kSceneDelayFrames = 3, kStepDelayFrames = 1;

}  // namespace

void update_autosave(GameLib& app, bool is_walking) {
    const bool scene = is_scene_running(app);
    int& wait = app.sys->game_q_save_wait;
    int& unsaved_steps = app.sys->game_q_save_flg;
    if (is_scene_unsaved(app) && !scene) {  // save soon, even if the party is already walking
        --wait;
        if (wait == kStepDelayFrames) autosave_on_map(app);
    } else if (!is_walking && wait > 0) {
        --wait;
    } else if (!is_walking && !scene && (unsaved_steps > 0 || get(app, saved::autosave_pending))) {
        autosave_on_map(app);
    }
    if (!is_walking) return;
    wait = std::max(wait, kStepDelayFrames);
    ++unsaved_steps;
}

void request_autosave(GameLib& app) {
    app.sys->game_q_save_flg = 1;
    app.sys->game_q_save_wait = kSceneDelayFrames;
}

bool is_scene_unsaved(const GameLib& app) { return app.sys->game_q_save_wait > kStepDelayFrames; }

void autosave_on_map(GameLib& app) {
    set(app, saved::autosave_pending, 0);
    if (get(app, saved::field_menu_locked)) return;
    app.sys->game_q_save_flg = 0;
    autosave(app);
}

}  // namespace seirinki
