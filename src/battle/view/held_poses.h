#pragma once

namespace seirinki {
struct GameLib;

/// Whoever casts keeps casting, and whoever is struck keeps suffering, until the skill's effects
/// are over. Once a frame.
void hold_poses(GameLib& app);

}  // namespace seirinki
