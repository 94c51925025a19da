#pragma once

namespace seirinki {
struct GameLib;

/// Continues a scene that has waited for a condition ("@until" in scripts), if that holds now.
/// Until then the party may do anything, for as long as it likes. Call it while the party is free.
void take_up_waiting_scene(GameLib& app);

}  // namespace seirinki
