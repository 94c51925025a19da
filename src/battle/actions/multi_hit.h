#pragma once

namespace seirinki {
struct GameLib;

/// Deals all hits of a skill that has several. Their numbers and effects are shown over the
/// following frames. The other effects of the skill are applied later, once per target. If an item
/// is thrown, it hits after `flight` frames.
void BtlMultiAttackSkillCtrl(GameLib& app, int flight = 0);

}  // namespace seirinki
