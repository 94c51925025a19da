#pragma once

namespace seirinki {
struct GameLib;

/// While people talk: buttons that skip the text and that open the log of what was said.
void draw_message_buttons(GameLib& app);

}  // namespace seirinki
