#pragma once

// What the party earns for each enemy that falls. The sums of the battle are paid after it.

namespace seirinki {
struct GameLib;

/// How much of its experience and gold an enemy gives, in percent: from 15 for a level far below
/// the party's to 500 for one far above it.
int EmyLvHoseiLateGet(const GameLib& app, int enemy_level);
/// The percentage that is added to an enemy's experience and gold for its level and for being a
/// variant.
int BtlEmyExpRateGet(const GameLib& app, int idx);
int BtlEmySpGet(const GameLib& app, int idx);

/// Adds an enemy's experience, gold and skill points to those of the battle, and counts it for
/// records, missions and quests.
void earn_for(GameLib& app, int idx);

}  // namespace seirinki
