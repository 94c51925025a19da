#pragma once

#include "common/numbers.h"

// Where enemies stand: nine areas, 18 to 26. An enemy covers one to nine of them by its size; its
// own area is the first of them (the front left one).

namespace seirinki {
struct GameLib;

/// Size classes of enemies.
namespace enemy_size {
enum : int { one = 0, block = 1, whole = 2, row = 3, column = 4, pair = 6, deep = 7 };
}

inline constexpr int kNoBattler = -1;  ///< as a battler, and as the area of whoever has fallen

/// Who covers an area, or `kNoBattler`.
BattlerNo BtlEmyAreaIdxGet(const GameLib& app, AreaNo area);

/// Takes all areas that an enemy of this size covers.
void BtlEmyAreaDataSet(GameLib& app, AreaNo area, BattlerNo idx, int size);
void BtlEmyAreaDataDelete(GameLib& app, BattlerNo idx);
void BtlEmyAreaDataDeleteAll(GameLib& app);
/// How many areas an enemy covers now.
int BtlEmyAreaPlacedCount(const GameLib& app, BattlerNo idx);

/// Whether nobody holds the area; with `over_fallen` the fallen don't count.
bool IsBtlEmyAreaFree(const GameLib& app, AreaNo area, bool over_fallen);
/// Whether an enemy of this size finds room. The largest only comes first (`number` 0).
bool IsBtlEmyCanPlaced(const GameLib& app, int size, int number, bool over_fallen);
/// Whether somebody as large could stand there at once, beside those who stand.
bool has_whole_room(const GameLib& app, int size);
/// An area for enemy `number` of `members`, or -1. Whoever comes alone stands in the middle.
AreaNo BtlEmySetAreaGet(GameLib& app, int size, int number, int members);
/// Whether this battle leaves the centre free for a single enemy.
bool BtlNotCenterAreaSetChk(const GameLib& app);

/// Neighbours: beside, before and behind.
bool IsBtlAreaRinsetu(AreaNo area, int other);
bool IsBtlEmyAreaRinsetu(AreaNo area, int other, int another);  ///< nobody calls it yet
/// In battles where enemies cover those behind them: whether somebody stands in front.
bool IsBtlEmyAreaFront(const GameLib& app, BattlerNo idx, AreaNo area);

/// Models that are drawn looking the other way.
bool IsBtlDefaultHantenEmy(int model);
bool IsBtlDefaultHantenHitogata(int model);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// Who has this as its own area, -1 for nobody.
BattlerNo BtlTopAreaEmyIdxGet(const GameLib& app, AreaNo area);
/// Whether a battler's model is turned round.
bool IsBtlChrHanten(const GameLib& app, BattlerNo idx);

}  // namespace seirinki
