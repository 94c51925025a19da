#pragma once

namespace seirinki {
struct GameLib;

/// What a skill and its user's equipment bring when the action is over: recoil, gifts for friends,
/// more casts. The first thing shows after `wait` frames; true when anything shows.
bool BtlPhaActEndSkillKoukaChk(GameLib& app, int wait);

}  // namespace seirinki
