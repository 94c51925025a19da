#pragma once

namespace seirinki {
struct GameLib;

/// Hands the battle's two lines to its screen: messages, or whom the chosen action would hit.
void BtlMojiDraw(GameLib& app);

}  // namespace seirinki
