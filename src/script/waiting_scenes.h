#pragma once

namespace seirinki {
struct GameLib;

/// Continues a scene that is waiting for a condition ("@until" in scripts), if the condition holds
/// now. The player can do anything in the meantime, for any length of time. Call while the player
/// controls the party.
void resume_waiting_scene(GameLib& app);

}  // namespace seirinki
