#pragma once

namespace seirinki {
struct GameLib;

/// Pays what a skill costs: EP, or bars of the break gauge.
void BtlMpBpShouhiSet(GameLib& app, int actor, int skill);
/// Counts the use of the chosen skill for its user, the records and the missions.
void BtlSkillUseCountAdd(GameLib& app);

}  // namespace seirinki
