#pragma once

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

/// Draws what fingers press on the field: the pad with its confirm button, and the bar at the right
/// edge, which opens and closes over ten frames and steps back while the party walks.
void FieldBtnDraw(GameLib& app);

/// Whether the button is there that leads between the airship and its cabin, and its key.
bool IsAirShipWindowDrawChk(const GameLib& app);
inline constexpr int kCabinKey = 21;

/// The bar rests in the upper corner: it opens downwards, and its lower row stands above.
bool bar_grows_down(const GameLib& app);

/// Where the bar is; a tap there is no place to walk to.
Box field_bar_area(const GameLib& app);

}  // namespace seirinki
