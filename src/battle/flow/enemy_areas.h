#pragma once

#include <initializer_list>

#include "common/numbers.h"

// Enemies stand on nine areas, 18 to 26. Depending on its size, an enemy covers one to nine of
// them. Its own area is the first of them: in their front row, the one furthest from the camera.

namespace seirinki {
struct GameLib;

/// Size classes of enemies.
namespace enemy_size {
enum : int { one = 0, block = 1, whole = 2, row = 3, column = 4, pair = 6, deep = 7 };
}

inline constexpr int kNoBattler = -1;  ///< no battler; also used as the area of a fallen battler

/// Returns the enemy that covers an area of the enemies, or `kNoBattler`.
BattlerNo BtlEmyAreaIdxGet(const GameLib& app, AreaNo area);

/// Marks all areas that an enemy covers as occupied by it. `area` is the enemy's own (first) area.
void BtlEmyAreaDataSet(GameLib& app, AreaNo area, BattlerNo idx, int size);
void BtlEmyAreaDataDelete(GameLib& app, BattlerNo idx);
void BtlEmyAreaDataDeleteAll(GameLib& app);
/// Returns how many areas an enemy currently covers.
int BtlEmyAreaPlacedCount(const GameLib& app, BattlerNo idx);

/// Whether an enemy area is free. If `over_fallen` is true, the areas of fallen enemies count as
/// free.
bool IsBtlEmyAreaFree(const GameLib& app, AreaNo area, bool over_fallen);
/// Whether there is room for an enemy of this size. The largest size fits only as the first enemy
/// (`number` 0).
bool IsBtlEmyCanPlaced(const GameLib& app, int size, int number, bool over_fallen);
/// Whether all areas that an enemy of this size needs are currently free.
bool has_whole_room(const GameLib& app, int size);
/// Whether an enemy of this size has room with `area` as its own (first) area. The areas of the
/// enemies in `leaving` count as free.
bool has_room_at(const GameLib& app, AreaNo area, int size, std::initializer_list<int> leaving);
/// Chooses a free area for enemy `number` of `members`, or returns -1 if there is none. A single
/// enemy is placed in the middle.
AreaNo BtlEmySetAreaGet(GameLib& app, int size, int number, int members);
/// Whether a single enemy of this battle keeps its own area instead of moving to the centre.
bool BtlNotCenterAreaSetChk(const GameLib& app);

/// Whether two areas of the party are adjacent, either side by side or one behind the other.
bool IsBtlAreaRinsetu(AreaNo area, int other);
bool IsBtlEmyAreaRinsetu(AreaNo area, int other, int another);  ///< not called yet
/// Whether another enemy stands in front of this area and protects it. Only some battles have this
/// rule; in all others, returns false.
bool IsBtlEmyAreaFront(const GameLib& app, BattlerNo idx, AreaNo area);

/// Whether an enemy's model faces the other way by default, so that the battle has to mirror it.
bool IsBtlDefaultHantenEmy(int model);
bool IsBtlDefaultHantenHitogata(int model);  ///< not called yet

// Not called yet: all functions below.

/// Returns the enemy whose own (first) area this is, or -1 for none.
BattlerNo BtlTopAreaEmyIdxGet(const GameLib& app, AreaNo area);
/// Whether a battler's model is turned around.
bool IsBtlChrHanten(const GameLib& app, BattlerNo idx);

}  // namespace seirinki
