#pragma once

namespace seirinki {
struct GameLib;

/// Whether an event locks the field, so that the player can't walk or open a menu.
bool Scr_lock_chk(GameLib& app);
/// Whether any scene or conversation is running. A scene that waits for its characters to walk
/// doesn't lock the field, but no other event may start during that time.
bool is_scene_running(GameLib& app);
bool Scr_lock_chk_gsys(GameLib& app);  ///< not called yet

/// Whether the player may skip the text of the running event.
bool scr_skip_chk(const GameLib& app);
bool scr_eve_shop_chk(const GameLib& app);
bool scr_eve_yado_chk(const GameLib& app);
bool scr_eve_msg_chk(const GameLib& app);

/// Shows the notices that the story has queued (common/notify.h) once no scene is running.
void story_notify_ctrl(GameLib& app);

}  // namespace seirinki
