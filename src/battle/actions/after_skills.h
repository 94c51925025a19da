#pragma once

namespace seirinki {
struct GameLib;

/// Applies what happens after an action: recoil and other late effects of the skill, bonuses from
/// the user's equipment, and follow-up skills that are cast immediately. The first effect is shown
/// after `wait` frames. Returns whether the battle has to wait for any of them.
bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait);

}  // namespace seirinki
