#pragma once

namespace seirinki {
struct GameLib;

/// Whoever has something to tell that leads on has a balloon. Looks at the story anew; now and then
/// is enough.
void find_who_has_news(GameLib& app);

}  // namespace seirinki
