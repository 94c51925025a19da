#pragma once

namespace seirinki {
struct GameLib;

/// Whether the caption shows a message at the moment.
bool says_something(const GameLib& app);
/// Passes the two lines of the caption to the battle's screen: messages, or whom the chosen action
/// would hit.
void BtlMojiDraw(GameLib& app);

}  // namespace seirinki
