#pragma once

namespace seirinki {
struct GameLib;

/// Draws the pad at the bottom left, for those who walk by it, and the button that confirms, with
/// what it does now. Both answer fingers. Call it above the map, in every frame.
void VirtualPadDraw(GameLib& app);

/// What the confirm button does.
enum class ConfirmButton { none, confirm, board, leave, rise };
ConfirmButton select_btn_typ_get(const GameLib& app);

}  // namespace seirinki
