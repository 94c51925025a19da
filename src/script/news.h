#pragma once

namespace seirinki {
struct GameLib;

/// Shows a balloon over each character on the map who has something to say that advances the story.
/// It doesn't have to be called in every frame, because each call checks the whole state of the
/// story again.
void find_who_has_news(GameLib& app);

}  // namespace seirinki
