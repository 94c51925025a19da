#pragma once

namespace seirinki {
struct GameLib;

/// The notice on a board, above the answers of its message.
void draw_quest_notice(GameLib& app);

}  // namespace seirinki
