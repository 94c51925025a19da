#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Where battlers stand, in scene units, and which model places (render/models.h) they use. All
// battlers share one numbering: the party comes first, the enemies follow.

/// Where a party area, 0 to 17, lies in the scene. Small parties stand nearer to the viewer.
Vec3 GetBtlchrPosData(const GameLib& app, AreaNo area);

/// Where an enemy of this size stands on an enemy area, 18 to 26. For battler `idx` the place is
/// adjusted to its model and to the enemies around it; -1 returns the plain place.
Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, AreaNo area, int size);
/// The same for the battler's own size.
Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, AreaNo area);

/// The model place that a battler uses, and the one of its shadow.
int BtlChrObjIdxGet(const GameLib& app, int idx);
int BtlChrObjIdxGetKage(const GameLib& app, int idx);

// Nobody calls these yet; each says what it is for.

/// The place in the middle of the area that is being chosen (`area_check`), on the side of battler
/// `tag_idx`.
Vec3 BtlKijyunAreaGet(const GameLib& app, int tag_idx);
/// Where a character of the line-up stands in this battle.
Vec3 BtlChrKijyunAreaGet(const GameLib& app, int charaID);
/// A step in front of a battler who stands at `vec`, on the ground and within the picture.
Vec3 btl_chr_ippo_temae_get(const GameLib& app, const Vec3& vec, int tag_idx);

}  // namespace seirinki
