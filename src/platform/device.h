#pragma once

namespace seirinki {
struct GameLib;

/// One short vibration, where there is something that can vibrate.
void vibrate(GameLib& app);

}  // namespace seirinki
