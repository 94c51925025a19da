#pragma once

namespace seirinki {
struct GameLib;

/// Has those who walk on maps ask the event scripts: who holds the field, whom one can speak to.
/// The history of messages begins with each game. Once for every engine object, at start-up.
void scripts_init(GameLib& app);

}  // namespace seirinki
