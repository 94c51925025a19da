#pragma once

#include <cstdint>

#include "common/numbers.h"
#include "common/random.h"

namespace seirinki {
struct Action;
struct GameLib;

// The normal attack, which every battler has. When it is chosen, its targets are found, and it is
// drawn for each of them whether the attack hits and is critical. Some frames later the blow lands.

/// Begins an attack on an area. The battle then calls `BtlActionNorAttack` once a frame.
void BtlNormalAttackDataSet(GameLib& app, int actor, AreaNo area);
void BtlActionNorAttack(GameLib& app);

/// Draws for each target whether the blow hits and is critical, and starts to show the attack. The
/// attacker runs up to `main_target`.
void roll_attack(GameLib& app, int attacker, int main_target);
/// Frames from the command to the blow.
int attack_frames(const GameLib& app, int attacker);

/// Draws whether a blow hits (`attack_hit_flg`), and whether it is critical (`other_flg`).
void BtlNormalAttackHitChk(GameLib& app, int idx, int target);
void BtlNormalAttackCriticalChk(GameLib& app, int idx, int target);
/// The number of hits in one normal attack.
int BtlNormalAttackKaisuuGet(const GameLib& app, int idx, Seed& luck);
/// The sum of the bonuses that only normal attacks get, in percentage points.
int BtlNormalAttackDamageUpChk(const GameLib& app, const Action& action, int idx, Seed& luck);

/// Clears which blows have hit and which were critical.
void BtlNormalAttackFlgClear(GameLib& app);

}  // namespace seirinki
