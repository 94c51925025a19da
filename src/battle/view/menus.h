#pragma once

namespace seirinki {
struct GameLib;

/// What lies over the scene: the button that ends automatic battle, the question whether to flee,
/// and the place to tap when the battle waits for it. Hits and damage go to the battle's screen.
void BtlMenuDraw(GameLib& app);

}  // namespace seirinki
