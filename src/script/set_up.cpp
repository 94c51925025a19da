/*
 * Appends callbacks to lists that the engine object keeps, so a second call would add each of them
 * again.
 */
#include "script/set_up.h"

#include "script/history.h"
#include "script/scene_tint.h"
#include "state/game_system.h"

namespace seirinki {
void scripts_init(GameLib& app) {
    app.sys->after_new_game.push_back(msg_rireki_init);
    app.sys->after_load.push_back([](GameLib& game, int) { msg_rireki_init(game); });
    app.sys->after_load.push_back([](GameLib& game, int) { finish_scene_tint_fade(game); });
}

}  // namespace seirinki
