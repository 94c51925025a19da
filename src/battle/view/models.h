#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Models of battlers with their shadows. Without graphics, as in tests of rules, these functions do
// nothing.

/// Loads the model of the party member at a place of the line-up, or prepares it for a new battle
/// if it is loaded already.
void BtlPlyObjLoad(GameLib& app, int position);
/// Loads an enemy's model and places it on its area, 18 to 26.
void BtlEmyObjLoad(GameLib& app, BattlerNo battler, AreaNo area);
/// Reloads the model of an enemy whose look has changed because it was called, split off, united or
/// revived. Also updates its size on the screen.
void show_enemy_anew(GameLib& app, BattlerNo battler);
/// Loads a called companion, by the number of its kind.
void BtlHitogataModelLoad(GameLib& app, BattlerNo battler, int kind);

/// Loads an enemy's model without placing it. Screens outside of battles also show enemies this
/// way.
void load_enemy_model(GameLib& app, int enemy, int image, int colour);

/// Gives an enemy the colours of the variant that it has become, or its own again.
void colour_by_variant(GameLib& app, BattlerNo battler);

/// Puts a battler of the party back on its place, or `aside` to the right of it.
void BtlObjTransformReset(GameLib& app, BattlerNo battler, float aside, const Vec3& scale);
/// Puts all enemies on their places. These depend on which other enemies there are, so call it when
/// all are loaded.
void place_enemies(GameLib& app);
/// Puts battlers that have moved back on their places.
void BtlChrPositionReset(GameLib& app);

/// Shows the weapon that a party member holds now.
void BtlChrWeaponIdxSet(GameLib& app, int position);
/// The number of the picture that shows this weapon; 0 for the usual one.
int BtlChrWeaponImgIdxGet(const GameLib& app, int position);

/// Updates how wide and high an enemy is on the screen, or all of them, from their models.
void UpdateEnemyHPOffset(GameLib& app, BattlerNo battler);
void AllUpdateEnemyHPOffset(GameLib& app);

}  // namespace seirinki
