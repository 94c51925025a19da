#pragma once

#include "common/number_types.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Models of battlers and their shadows. Without graphics, as in tests of the rules, these functions
// do nothing.

/// Loads the model of the party member in a party slot. If it is already loaded,
/// prepares it for a new battle.
void BtlPlyObjLoad(GameLib& app, int party_slot);
/// Loads an enemy's model and places it on its area, 18 to 26.
void BtlEmyObjLoad(GameLib& app, BattlerIndex battler, BattleArea area);
/// Reloads the model of an enemy whose appearance has changed because it was called, split off,
/// merged or revived. Also updates its size on the screen.
void reload_enemy(GameLib& app, BattlerIndex battler);
/// Loads the model of a called companion. `kind` is the number of the companion's kind.
void BtlHitogataModelLoad(GameLib& app, BattlerIndex battler, int kind);

/// Loads an enemy's model without placing it. Screens outside of battles also use this to show
/// enemies.
void load_enemy_model(GameLib& app, int enemy_index, int image, int colour);

/// Gives an enemy the colours of the variant that it has become, or restores its own.
void apply_variant_colour(GameLib& app, BattlerIndex battler);

/// Moves a battler of the party back to its place, or to a position `x_offset` units to the left of
/// it.
void BtlObjTransformReset(GameLib& app, BattlerIndex battler, float x_offset, const Vec3& scale);
/// Moves all enemies to their places. The place of an enemy depends on the other enemies, so call
/// this function after all of them have been loaded.
void position_enemies(GameLib& app);
/// Moves battlers back to their places if they have left them.
void BtlChrPositionReset(GameLib& app);

/// Shows the weapon that a party member currently holds.
void BtlChrWeaponIdxSet(GameLib& app, int party_slot);
/// Returns the number of the image that shows the party member's current weapon, or 0 for the usual
/// image.
int BtlChrWeaponImgIdxGet(const GameLib& app, int party_slot);

/// Update the width and height on the screen of one enemy, or of all enemies, based on their
/// models.
void UpdateEnemyHPOffset(GameLib& app, BattlerIndex battler);
void AllUpdateEnemyHPOffset(GameLib& app);

}  // namespace seirinki
