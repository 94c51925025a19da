#pragma once

#include <cstdint>

#include "common/number_types.h"
#include "common/random.h"

namespace seirinki {
struct Action;
struct GameLib;

// The normal attack, which every battler has. When it is chosen, its targets are determined, and
// hits and critical hits are rolled for each of them. The attack lands some frames later.

/// `BtlNormalAttackDataSet` starts an attack on an area. After that, call `BtlActionNorAttack` once
/// per frame.
void BtlNormalAttackDataSet(GameLib& app, int actor, BattleArea area);
void BtlActionNorAttack(GameLib& app);

/// Rolls for each target whether the attack hits and is critical, and starts the animation. The
/// attacker runs up to `main_target`.
void roll_attack(GameLib& app, int attacker, int main_target);
/// Returns the number of frames between the command and the hit.
int frames_until_hit(const GameLib& app, int attacker);

/// `BtlNormalAttackHitChk` rolls whether an attack hits and sets `attack_hit_flg`.
/// `BtlNormalAttackCriticalChk` rolls whether it is critical and updates `other_flg`.
void BtlNormalAttackHitChk(GameLib& app, int attacker, int target);
void BtlNormalAttackCriticalChk(GameLib& app, int attacker, int target);
/// Returns the number of hits in one normal attack.
int BtlNormalAttackKaisuuGet(const GameLib& app, int idx, Seed& seed);
/// Returns the sum of the damage bonuses that only apply to normal attacks, in percentage points.
int BtlNormalAttackDamageUpChk(const GameLib& app, const Action& action, int idx, Seed& seed);

/// Clears the stored results of the hit and critical rolls.
void BtlNormalAttackFlgClear(GameLib& app);

}  // namespace seirinki
