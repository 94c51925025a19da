#pragma once

namespace seirinki {
struct GameLib;

/// Whether an event holds the field: the player can't walk or open a menu.
bool Scr_lock_chk(GameLib& app);
/// Whether a scene or a talk runs at all. One that waits for its people to walk doesn't hold the
/// field, and still nothing else may begin.
bool scene_runs(GameLib& app);
bool Scr_lock_chk_gsys(GameLib& app);  ///< nobody calls it yet

/// Whether the player may skip the text of the running event.
bool scr_skip_chk(const GameLib& app);
bool scr_eve_shop_chk(const GameLib& app);
bool scr_eve_yado_chk(const GameLib& app);
bool scr_eve_msg_chk(const GameLib& app);

/// Shows the news of the story (common/notify.h) once the field is free.
void story_notify_ctrl(GameLib& app);

}  // namespace seirinki
