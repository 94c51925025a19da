#pragma once

namespace seirinki {
struct GameLib;

/// Deals all hits of a skill that has several. Numbers and effects follow in the frames after it;
/// what else the skill does comes later, once for everybody who was hit. What is thrown hits only
/// after `flight` frames.
void BtlMultiAttackSkillCtrl(GameLib& app, int flight = 0);

}  // namespace seirinki
