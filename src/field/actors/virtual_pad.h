#pragma once

namespace seirinki {
struct GameLib;

/// Draws the pad at the bottom left, for those who walk by it, and the button that confirms, with
/// what it does now. Both answer fingers. Call it above the map, in every frame.
void VirtualPadDraw(GameLib& app);

/// Large and small pads, in percent.
int pad_size(const GameLib& app);
/// Moves the pad away from its own place, and keeps where it is.
void key_pos_chg(GameLib& app, int x, int y);
void key_pos_save(GameLib& app);

/// What the confirm button does.
enum class ConfirmButton { none, confirm, board, leave, rise };
ConfirmButton select_btn_typ_get(const GameLib& app);

}  // namespace seirinki
