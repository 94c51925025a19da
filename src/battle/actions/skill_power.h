#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// The power of a skill when this battler uses it: `power` from the skill's row, raised by
/// equipment, earlier uses and the state of the battle.
int SkillPowerGet(const GameLib& app, int idx, int skill, int power, int target);
/// The power of the current hit, in percent. Some skills grow stronger with each use: calling this
/// counts as a use.
int BtlSkillIryokuGet(GameLib& app, int actor, int target);

/// Damage of one hit of the chosen skill; 0 when it hasn't hit.
std::int64_t BtlSkillDamageGet(GameLib& app, int target);

/// The number of hits of a skill, drawn if it varies; and the smallest and the largest number it
/// can be.
int SklKougekiKaisuuGet(GameLib& app, int skill, int idx);
int fewest_hits(const GameLib& app, int skill, int idx);
int most_hits(const GameLib& app, int skill, int idx);

}  // namespace seirinki
