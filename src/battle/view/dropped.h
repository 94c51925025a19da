#pragma once

namespace seirinki {
struct GameLib;

/// Things lie where their enemy fell. They fly to the party when somebody else takes the place or
/// the battle is won, or soon vanish if the player likes that better. `layer` is that of the scene.
void draw_dropped(GameLib& app, int layer);

}  // namespace seirinki
