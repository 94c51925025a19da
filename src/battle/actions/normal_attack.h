#pragma once

#include <cstdint>

#include "common/numbers.h"
#include "common/random.h"

namespace seirinki {
struct Action;
struct GameLib;

// The normal attack, which everybody has. It is set up when it is chosen: targets, and for each of
// them whether it hits and how hard. Some frames later the blow lands.

/// Begins an attack on an area. The battle then calls `BtlActionNorAttack` once a frame.
void BtlNormalAttackDataSet(GameLib& app, int actor, AreaNo area);
void BtlActionNorAttack(GameLib& app);

/// Draws for each target whether the blow hits and is critical, and shows it coming. `main_target`
/// is whom the attacker runs up to.
void roll_attack(GameLib& app, int attacker, int main_target);
/// Frames from the command to the blow.
int attack_frames(const GameLib& app, int attacker);

/// Draws whether a blow misses, and whether it is critical (`attack_hit_flg`, `other_flg`).
void BtlNormalAttackHitChk(GameLib& app, int idx, int target);
void BtlNormalAttackCriticalChk(GameLib& app, int idx, int target);
/// Hits in one blow.
int BtlNormalAttackKaisuuGet(const GameLib& app, int idx, Seed& luck);
/// What raises only normal attacks, in percent points.
int BtlNormalAttackDamageUpChk(const GameLib& app, const Action& action, int idx, Seed& luck);

/// Forgets which blows hit.
void BtlNormalAttackFlgClear(GameLib& app);

}  // namespace seirinki
