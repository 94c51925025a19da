#pragma once

namespace seirinki {
struct GameLib;

/// Keeps the caster of a skill in the casting pose, and battlers hit by the skill in the suffering
/// pose, until the skill's effects have ended. Call once per frame.
void hold_poses(GameLib& app);

}  // namespace seirinki
