#pragma once

#include "common/number_types.h"

// Selects the enemies of a battle and adds them to it.

namespace seirinki {
struct GameLib;

/// Returns how many areas a kind of monster covers.
int BtlEmyAreaScoreGet(int monster);
/// Picks one of the four monsters of a random group, with probabilities of 40, 30, 20 and 10 %.
int BtlEmyNoGet(GameLib& app, EnemyGroupId group);

void BtlEmyDatainit(GameLib& app);
/// Fills the group of enemies: with randomly picked monsters for groups below 150, and with fixed
/// ones from 150 on.
void BtlEmyGroupSet(GameLib& app, EnemyGroupId group);

/// Creates the enemies of the battle's group and assigns their areas. A battle that is fought again
/// has the same enemies.
void PhaBtlInitEmyMake(GameLib& app);

}  // namespace seirinki
