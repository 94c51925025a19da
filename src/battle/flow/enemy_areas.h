#pragma once

#include <initializer_list>

#include "common/number_types.h"

// Enemies stand on nine areas, 18 to 26. Depending on its size, an enemy covers one to nine of
// them. Its own area is the first of them: in their front row, the one furthest from the camera.

namespace seirinki {
struct GameLib;

/// Size classes of enemies.
namespace enemy_size {
enum : int {
    single = 0,
    block = 1,
    all_areas = 2,
    row = 3,
    column = 4,
    pair_in_row = 6,     ///< two areas side by side
    pair_in_column = 7,  ///< two areas, one behind the other
    giant = 9,           ///< covers a single area, but is drawn in the middle of the enemies' side
};
}

/// The areas in which single enemies of different sizes stand in the middle.
namespace enemy_area {
inline constexpr int middle_of_front_row = 19, start_of_middle_row = 21, centre = 22;
}

inline constexpr int kNoBattler = -1;  ///< no battler; also used as the area of a fallen battler

/// Returns the enemy that covers an area of the enemies, or `kNoBattler`. For an area of the party,
/// returns the number of the area; beyond the last area, returns the first enemy.
BattlerIndex BtlEmyAreaIdxGet(const GameLib& app, BattleArea area);

/// Marks all areas that an enemy covers as occupied by it. `area` is the enemy's own (first) area.
void BtlEmyAreaDataSet(GameLib& app, BattleArea area, BattlerIndex idx, int size);
void BtlEmyAreaDataDelete(GameLib& app, BattlerIndex idx);
void BtlEmyAreaDataDeleteAll(GameLib& app);
/// Returns how many areas an enemy currently covers.
int BtlEmyAreaPlacedCount(const GameLib& app, BattlerIndex idx);

/// Passed as `ignore_defeated`, so that the areas of fallen enemies count as free.
inline constexpr bool kIgnoreDefeated = true;
bool IsBtlEmyAreaFree(const GameLib& app, BattleArea area, bool ignore_defeated = false);
/// Whether there is room for an enemy of this size. The largest size fits only as the first enemy
/// (`enemy_index` 0).
bool IsBtlEmyCanPlaced(const GameLib& app, int size, int enemy_index, bool ignore_defeated = false);
/// Whether all areas that an enemy of this size needs are currently free.
bool has_room_for_size(const GameLib& app, int size);
/// Whether an enemy of this size has room with `area` as its own (first) area. The areas of the
/// enemies in `leaving_enemies` count as free.
bool has_room_at(const GameLib& app, BattleArea area, int size,
                 std::initializer_list<int> leaving_enemies);
/// Chooses a free area for enemy `enemy_index` of `enemy_count`, or returns -1 if there is none. A
/// single enemy is placed in the middle.
BattleArea BtlEmySetAreaGet(GameLib& app, int size, int enemy_index, int enemy_count);
/// Whether a single enemy of this battle keeps its own area instead of moving to the centre.
bool BtlNotCenterAreaSetChk(const GameLib& app);

/// Whether two areas of the party are adjacent, either side by side or one behind the other.
bool IsBtlAreaRinsetu(BattleArea area, int other);
/// Whether two battlers of the party stand on adjacent areas.
bool are_neighbours(const GameLib& app, BattlerIndex idx, BattlerIndex other);
bool IsBtlEmyAreaRinsetu(BattleArea area, int other, int another);  ///< not called yet
/// Whether another enemy stands in front of this area and protects it. Only some battles have this
/// rule; in all others, returns false.
bool IsBtlEmyAreaFront(const GameLib& app, BattlerIndex idx, BattleArea area);

/// Whether an enemy's model faces the other way by default, so that the battle has to mirror it.
bool IsBtlDefaultHantenEmy(int model);
bool IsBtlDefaultHantenHitogata(int model);  ///< not called yet

// Not called yet: all functions below.

/// Returns the enemy whose own (first) area this is, or -1 for none.
BattlerIndex BtlTopAreaEmyIdxGet(const GameLib& app, BattleArea area);
/// Whether a battler's model is turned around.
bool IsBtlChrHanten(const GameLib& app, BattlerIndex idx);

}  // namespace seirinki
