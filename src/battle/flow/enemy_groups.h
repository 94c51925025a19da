#pragma once

#include "common/numbers.h"

// Which enemies come, and how they join the battle.

namespace seirinki {
struct GameLib;

/// How many areas a kind of monster covers.
int BtlEmyAreaScoreGet(int monster);
/// One of the candidates of a drawn group: 40, 30, 20 and 10 %.
int BtlEmyNoGet(GameLib& app, GroupNo group);

void BtlEmyDatainit(GameLib& app);
/// Puts a group together: drawn for groups below 150, fixed above.
void BtlEmyGroupSet(GameLib& app, GroupNo group);

/// Has the enemies of the battle's group take their places. A battle fought again brings the same
/// ones.
void PhaBtlInitEmyMake(GameLib& app);

}  // namespace seirinki
