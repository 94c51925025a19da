#pragma once

namespace seirinki {
struct GameLib;

/// Whether the caption is currently showing a message.
bool is_message_visible(const GameLib& app);
/// Passes the two lines of the caption to the battle's screen: messages, or the targets of the
/// chosen action.
void BtlMojiDraw(GameLib& app);

}  // namespace seirinki
