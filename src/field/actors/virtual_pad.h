#pragma once

namespace seirinki {
struct GameLib;

/// Draws the pad at the bottom left, if the player steers by it, and the confirm button with an
/// icon for what it does now. Both react to fingers. Call it above the map, in every frame.
void VirtualPadDraw(GameLib& app);

/// The size of the pad in percent; there are also a large and a small one.
int pad_size(const GameLib& app);
/// Moves the pad by so many dots from its usual place; `key_pos_save` stores that.
void key_pos_chg(GameLib& app, int x, int y);
void key_pos_save(GameLib& app);

/// What the confirm button does.
enum class ConfirmButton { none, confirm, board, leave, rise };
ConfirmButton select_btn_typ_get(const GameLib& app);

}  // namespace seirinki
