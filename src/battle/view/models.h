#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Models of battlers with their shadows. Without a picture, as in tests of rules, nothing happens.

/// Loads the model of the party member at a place of the line-up, or makes ready the one that
/// stands there already.
void BtlPlyObjLoad(GameLib& app, int position);
/// Loads an enemy's model and places it on its area, 18 to 26.
void BtlEmyObjLoad(GameLib& app, BattlerNo battler, AreaNo area);
/// An enemy's look has changed: it was called, split off, united or revived. It is seen in its
/// size.
void show_enemy_anew(GameLib& app, BattlerNo battler);
/// Loads a called companion, by the number of its kind.
void BtlHitogataModelLoad(GameLib& app, BattlerNo battler, int kind);

/// Loads an enemy's model for a picture outside of battles, and leaves its place to the caller.
void load_enemy_model(GameLib& app, int enemy, int image, int colour);

/// Gives an enemy the colours of the variant that it has become, or its own again.
void colour_by_variant(GameLib& app, BattlerNo battler);

/// Puts a battler back on its place, `aside` to the right of it.
void BtlObjTransformReset(GameLib& app, BattlerNo battler, float aside, const Vec3& scale);
/// Where each stands depends on who else is there: do it when all have come.
void place_enemies(GameLib& app);
/// Puts everybody back who has moved.
void BtlChrPositionReset(GameLib& app);

/// Shows the weapon that a party member holds now.
void BtlChrWeaponIdxSet(GameLib& app, int position);
int BtlChrWeaponImgIdxGet(const GameLib& app, int position);

/// How wide and high an enemy is on the screen, from its model.
void UpdateEnemyHPOffset(GameLib& app, BattlerNo battler);
void AllUpdateEnemyHPOffset(GameLib& app);

}  // namespace seirinki
