#pragma once

namespace seirinki {
struct GameLib;

/// Gives a balloon to everybody on the map who has something to say that moves the story on. It is
/// enough to call this now and then, since it looks at the whole state of the story anew.
void find_who_has_news(GameLib& app);

}  // namespace seirinki
