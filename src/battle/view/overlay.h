#pragma once

namespace seirinki {
struct GameLib;

/// Draws everything that is on top of the scene: the button that ends automatic battle, the escape
/// prompt, and the grid for choosing a target. Lets the player tap anywhere when the battle waits
/// for that. Passes the numbers of hits and damage to the battle's screen.
void BtlMenuDraw(GameLib& app);

}  // namespace seirinki
