#pragma once

namespace seirinki {
struct GameLib;

/// Keeps the caster of a skill casting, and battlers that are hit by it suffering, until the
/// skill's effects are over. Once a frame.
void hold_poses(GameLib& app);

}  // namespace seirinki
