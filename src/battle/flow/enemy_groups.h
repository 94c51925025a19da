#pragma once

#include "common/numbers.h"

// Which enemies come, and how they join the battle.

namespace seirinki {
struct GameLib;

/// How many areas a kind of monster covers.
int BtlEmyAreaScoreGet(int monster);
/// Draws one of the four monsters of a random group, with chances of 40, 30, 20 and 10 %.
int BtlEmyNoGet(GameLib& app, GroupNo group);

void BtlEmyDatainit(GameLib& app);
/// Fills the group of enemies: with randomly drawn monsters for groups below 150, with fixed ones
/// from 150 on.
void BtlEmyGroupSet(GameLib& app, GroupNo group);

/// Creates the enemies of the battle's group and gives them their areas. A battle that is fought
/// again brings the same ones.
void PhaBtlInitEmyMake(GameLib& app);

}  // namespace seirinki
