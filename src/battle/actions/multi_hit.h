#pragma once

namespace seirinki {
struct GameLib;

/// Deals all hits of a skill that has several. Their numbers and effects show in the following
/// frames. The skill's other effects are applied later, once for each target. A thrown item hits
/// only after `flight` frames.
void BtlMultiAttackSkillCtrl(GameLib& app, int flight = 0);

}  // namespace seirinki
