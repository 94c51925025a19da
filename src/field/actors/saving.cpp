/*
 * Decides on each call whether to save, using two shared counters. `game_q_save_wait` delays the
 * save, and `game_q_save_flg` counts walking calls since the last one, so standing still does not
 * save repeatedly.
 */
#include "field/actors/saving.h"

#include <algorithm>

#include "platform/saves.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Start values of `game_q_save_wait`, the countdown to the automatic save: after a scene, and
/// after each step.
constexpr int kSceneRuns = 3, kWalks = 1;

}  // namespace

void save_after_walk(GameLib& app, bool walks) {
    const bool scene = scene_runs(app);
    int& wait = app.sys->game_q_save_wait;
    int& walked = app.sys->game_q_save_flg;
    // With no scene running, the wait goes 3, 2, 1 and saves on reaching 1, even while the party
    // walks.
    if (wait > kWalks && !scene) {
        if (--wait == kWalks) save_here(app);
    } else if (!walks && wait > 0) {
        --wait;
    } else if (!walks && !scene && (walked > 0 || get(app, place::save_at_next_stop))) {
        save_here(app);
    }
    if (!walks) return;
    wait = std::max(wait, kWalks);
    ++walked;
}

void save_after_scene(GameLib& app) {
    app.sys->game_q_save_flg = 1;
    app.sys->game_q_save_wait = kSceneRuns;
}

bool is_scene_unsaved(const GameLib& app) { return app.sys->game_q_save_wait > kWalks; }

void save_here(GameLib& app) {
    set(app, place::save_at_next_stop, 0);
    // Returning before the counter is cleared lets a still party try again.
    if (get(app, place::field_menu_locked)) return;
    app.sys->game_q_save_flg = 0;
    save_on_the_way(app);
}

}  // namespace seirinki
