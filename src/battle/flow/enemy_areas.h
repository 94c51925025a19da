#pragma once

#include "common/numbers.h"

// Where enemies stand: nine areas, 18 to 26. An enemy covers one to nine of them, depending on its
// size; its own area is the first of them (the front left one).

namespace seirinki {
struct GameLib;

/// Size classes of enemies.
namespace enemy_size {
enum : int { one = 0, block = 1, whole = 2, row = 3, column = 4, pair = 6, deep = 7 };
}

inline constexpr int kNoBattler = -1;  ///< no battler; also the area of a battler that has fallen

/// The battler that covers an area, or `kNoBattler`.
BattlerNo BtlEmyAreaIdxGet(const GameLib& app, AreaNo area);

/// Marks all areas that an enemy of this size covers as taken by it.
void BtlEmyAreaDataSet(GameLib& app, AreaNo area, BattlerNo idx, int size);
void BtlEmyAreaDataDelete(GameLib& app, BattlerNo idx);
void BtlEmyAreaDataDeleteAll(GameLib& app);
/// How many areas an enemy covers now.
int BtlEmyAreaPlacedCount(const GameLib& app, BattlerNo idx);

/// Whether an area of the enemies is free. With `over_fallen` an area counts as free if the enemy
/// in it has fallen.
bool IsBtlEmyAreaFree(const GameLib& app, AreaNo area, bool over_fallen);
/// Whether there is room for an enemy of this size. The largest size fits only as the first enemy
/// (`number` 0).
bool IsBtlEmyCanPlaced(const GameLib& app, int size, int number, bool over_fallen);
/// Whether all areas that an enemy of this size needs are free now.
bool has_whole_room(const GameLib& app, int size);
/// Chooses a free area for enemy `number` of `members`; -1 if there is none. A single enemy gets
/// the middle.
AreaNo BtlEmySetAreaGet(GameLib& app, int size, int number, int members);
/// Whether a single enemy of this battle keeps its own area instead of moving to the centre.
bool BtlNotCenterAreaSetChk(const GameLib& app);

/// Whether two areas of the party are neighbours: beside, in front of or behind each other.
bool IsBtlAreaRinsetu(AreaNo area, int other);
bool IsBtlEmyAreaRinsetu(AreaNo area, int other, int another);  ///< nobody calls it yet
/// Whether another enemy stands in front of this area and covers it. Always false in battles
/// without that rule.
bool IsBtlEmyAreaFront(const GameLib& app, BattlerNo idx, AreaNo area);

/// Whether an enemy's model was drawn facing the other way, so that the battle mirrors it.
bool IsBtlDefaultHantenEmy(int model);
bool IsBtlDefaultHantenHitogata(int model);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// The enemy whose own area this is, -1 for none.
BattlerNo BtlTopAreaEmyIdxGet(const GameLib& app, AreaNo area);
/// Whether a battler's model is turned round.
bool IsBtlChrHanten(const GameLib& app, BattlerNo idx);

}  // namespace seirinki
