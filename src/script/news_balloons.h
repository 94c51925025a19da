#pragma once

namespace seirinki {
struct GameLib;

/// Shows a balloon over each character on the map who has something to say that advances the story.
/// Call it every few frames and not in every frame, because each call checks the whole state of the
/// story.
void update_event_balloons(GameLib& app);

}  // namespace seirinki
