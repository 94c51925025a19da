#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Whether an event holds the field: the player can't walk or open a menu.
bool Scr_lock_chk(GameLib& app);
bool Scr_lock_chk_gsys(GameLib& app);  ///< nobody calls it yet

/// Whether the player may skip the text of the running event.
bool scr_skip_chk(const GameLib& app);
bool scr_eve_shop_chk(const GameLib& app);
bool scr_eve_yado_chk(const GameLib& app);
bool scr_eve_msg_chk(const GameLib& app);

// News of the story wait until the field is free; five at the most. False when there is no room.
bool story_notify_req(GameLib& app, std::string_view title, std::string_view text);
void story_notify_ctrl(GameLib& app);
void story_notify_init(GameLib& app);  ///< nobody calls it yet

}  // namespace seirinki
