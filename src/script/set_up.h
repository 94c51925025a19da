#pragma once

namespace seirinki {
struct GameLib;

/// The history of messages begins with each game. Once for every engine object, at start-up.
void scripts_init(GameLib& app);

}  // namespace seirinki
