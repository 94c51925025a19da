#pragma once

// Rewards for each enemy that falls. The totals are paid out after the battle.

namespace seirinki {
struct GameLib;

/// Returns how much of its experience and gold an enemy gives, in percent: from 15 if its level is
/// far below the party's, to 500 if it is far above.
int EmyLvHoseiLateGet(const GameLib& app, int enemy_level);
/// Returns the percentage that is added to an enemy's experience and gold for its level and for
/// being a variant.
int BtlEmyExpRateGet(const GameLib& app, int idx);
int BtlEmySpGet(const GameLib& app, int idx);

/// Adds an enemy's experience, gold and skill points to the totals of the battle, and counts the
/// enemy for records, missions and quests.
void add_enemy_rewards(GameLib& app, int idx);

}  // namespace seirinki
