#pragma once

namespace seirinki {
struct GameLib;

/// Draws two buttons over a conversation: one skips the text, one opens the history.
void draw_message_buttons(GameLib& app);

}  // namespace seirinki
