#pragma once

namespace seirinki {
struct GameLib;

/// Draws what lies over the scene: the button that ends automatic battle, the question whether to
/// flee, and the plan for choosing a target. Lets the player tap anywhere when the battle waits for
/// that. Passes the numbers of hits and damage to the battle's screen.
void BtlMenuDraw(GameLib& app);

}  // namespace seirinki
