#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// A skill's power in somebody's hands: equipment, use and the battle raise what its row says.
int SkillPowerGet(const GameLib& app, int idx, int skill, int power, int target);
/// The power of this hit, in percent. Some skills count their uses with it.
int BtlSkillIryokuGet(GameLib& app, int actor, int target);

/// Damage of one hit of the chosen skill; 0 when it hasn't hit.
std::int64_t BtlSkillDamageGet(GameLib& app, int target);

/// How many hits a skill has: drawn, or the fewest and the most that there can be.
int SklKougekiKaisuuGet(GameLib& app, int skill, int idx);
int fewest_hits(const GameLib& app, int skill, int idx);
int most_hits(const GameLib& app, int skill, int idx);

}  // namespace seirinki
