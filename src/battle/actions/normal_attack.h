#pragma once

#include <cstdint>

#include "common/numbers.h"

namespace seirinki {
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
int BtlNormalAttackKaisuuGet(GameLib& app, int idx);
/// What raises only normal attacks, in percent points.
int BtlNormalAttackDamageUpChk(GameLib& app, int idx);

/// Forgets which blows hit.
void BtlNormalAttackFlgClear(GameLib& app);

}  // namespace seirinki
