#pragma once

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

/// Draws the field's touch controls: the pad with its confirm button, and the menu bar at the right
/// edge. The bar opens and closes within ten frames and is hidden while the party walks.
void FieldBtnDraw(GameLib& app);

/// Whether the button for switching between the airship and its cabin is shown, and the number of
/// its key.
bool IsAirShipWindowDrawChk(const GameLib& app);
inline constexpr int kCabinKey = 21;

/// Whether the menu bar is in the upper corner of the screen. There it opens downwards, and its two
/// rows are swapped.
bool menu_bar_opens_down(const GameLib& app);

/// Returns the area of the menu bar on the screen. Taps in it don't make the party walk.
Box menu_bar_area(const GameLib& app);

}  // namespace seirinki
