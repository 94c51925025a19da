#pragma once

#include "common/number_types.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Positions of battlers in scene units, and the model places (see render/models.h) that battlers
// use. All battlers share one numbering: first the party, then the enemies.

/// Returns the position of a party area, 0 to 17, in the scene. Small parties stand closer to the
/// camera.
Vec3 GetBtlchrPosData(const GameLib& app, BattleArea area);

/// Returns the position of an enemy of this size on an enemy area, 18 to 26. For battler `idx`, the
/// position is adjusted to its model and to the enemies around it. If `idx` is -1, it isn't
/// adjusted.
Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, BattleArea area, int size);
/// Like the overload above, but uses the battler's own size.
Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, BattleArea area);

/// Return the model place of a battler, and that of its shadow.
int BtlChrObjIdxGet(const GameLib& app, int idx);
int BtlChrObjIdxGetKage(const GameLib& app, int idx);

/// Return and set the home position of a battler of the party (`btl_chr_pos_dat`).
Vec3 home_position(const GameLib& app, PartySlot slot);
void set_home_position(GameLib& app, PartySlot slot, const Vec3& position);

// Not called yet: all functions below.

/// Returns the centre of the area that is being chosen (`area_check`), on the side of battler
/// `tag_idx`. On the party's side, it is that of the front area in the same column.
Vec3 BtlKijyunAreaGet(const GameLib& app, int tag_idx);
/// Returns the position of a character of the line-up in this battle.
Vec3 BtlChrKijyunAreaGet(const GameLib& app, int charaID);
/// Returns the position one step in front of a battler that stands at `vec`, on the ground and
/// within the screen.
Vec3 btl_chr_ippo_temae_get(const GameLib& app, const Vec3& vec, int tag_idx);

}  // namespace seirinki
