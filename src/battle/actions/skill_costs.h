#pragma once

namespace seirinki {
struct GameLib;

/// Deducts the cost of a skill: EP, or bars of the break gauge.
void BtlMpBpShouhiSet(GameLib& app, int actor, int skill);
/// Counts the use of the chosen skill for its user, for the records and for the missions.
void BtlSkillUseCountAdd(GameLib& app);

}  // namespace seirinki
