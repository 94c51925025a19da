#pragma once

namespace seirinki {
struct GameLib;

/// Applies what follows an action: recoil and other late effects of the skill, bonuses from the
/// equipment of its user, and further skills that are cast at once. The first effect shows after
/// `wait` frames. Returns whether anything shows.
bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait);

}  // namespace seirinki
