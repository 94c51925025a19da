#pragma once

// What the party earns for each enemy that falls. The sums of the battle are paid after it.

namespace seirinki {
struct GameLib;

/// How experience and gold change with an enemy's level beside the party's: 15 to 500 percent.
int EmyLvHoseiLateGet(const GameLib& app, int enemy_level);
/// What is added to them, in percent: variants bring more.
int BtlEmyExpRateGet(const GameLib& app, int idx);
int BtlEmySpGet(const GameLib& app, int idx);

/// Adds an enemy's experience, gold and skill points to those of the battle, and counts it for
/// records, missions and quests.
void earn_for(GameLib& app, int idx);

}  // namespace seirinki
