#pragma once

namespace seirinki {
struct GameLib;

/// Deals all hits of a skill that has several. Their numbers and effects are shown over the
/// following frames. The other effects of the skill are applied later, once per target. If an item
/// is thrown, it hits after `flight_frames` frames.
void BtlMultiAttackSkillCtrl(GameLib& app, int flight_frames = 0);

}  // namespace seirinki
