#pragma once

namespace seirinki {
struct GameLib;

/// Draws the pad at the bottom left, if the player uses it, and the confirm button with an icon for
/// its current action. Both react to touch. Call in every frame, above the map.
void VirtualPadDraw(GameLib& app);

/// Returns the size of the pad in percent: 100, 120 for the large pad or 80 for the small one.
int pad_size_percent(const GameLib& app);
/// Moves the pad by a number of pixels from its usual position. `key_pos_save` stores the new
/// position.
void key_pos_chg(GameLib& app, int x, int y);
void key_pos_save(GameLib& app);

/// What the confirm button does.
enum class ConfirmAction { none, confirm, board, leave, take_off };
ConfirmAction select_btn_typ_get(const GameLib& app);

}  // namespace seirinki
