#pragma once

namespace seirinki {
struct GameLib;

/// Whether a message stands, or a line that was said last and can still be read.
bool says_something(const GameLib& app);
/// Hands the battle's two lines to its screen: messages, or whom the chosen action would hit.
void BtlMojiDraw(GameLib& app);

}  // namespace seirinki
