#pragma once

namespace seirinki {
struct GameLib;

/// Steals from an enemy as the chosen skill says: one thing or several, from its normal, rare and
/// best prize. Each can be taken once. What happened is told later (`steal_msg`).
void BtlSkillStealSet(GameLib& app, int target, int chance);
/// The simple theft of whoever wears the equipment for it.
void steal_by_blow(GameLib& app, int target);

}  // namespace seirinki
