#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Returns the power of a skill when this battler uses it: `power` from the skill's row, modified
/// by equipment, earlier uses and the state of the battle.
int SkillPowerGet(const GameLib& app, int idx, int skill, int power, int target);
/// Returns the power of the current hit, in percent. Some skills become stronger with each use, and
/// every call counts as a use.
int BtlSkillIryokuGet(GameLib& app, int actor, int target);

/// Returns the damage of one hit of the chosen skill, or 0 if it missed.
std::int64_t BtlSkillDamageGet(GameLib& app, int target);

/// `SklKougekiKaisuuGet` returns the number of hits of a skill, which is random for some skills.
/// `min_hits` and `max_hits` return the range of this number.
int SklKougekiKaisuuGet(GameLib& app, int skill, int idx);
int min_hits(const GameLib& app, int skill, int idx);
int max_hits(const GameLib& app, int skill, int idx);

}  // namespace seirinki
