#pragma once

#include <array>
#include <vector>

#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "common/number_types.h"

// The battlers that an action hits. Every action is aimed at one area. Its range code determines
// which areas around that one it covers, and therefore which battlers.

namespace seirinki {
struct Action;
struct GameLib;

/// Which areas a skill, an item or a normal attack covers around the area at which it is aimed. A
/// row consists of areas side by side, and a column leads from the front row to the back row.
namespace range_code {
enum : int {
    single = 0,
    single_or_summoner = 1,  ///< if the battler is a companion, its summoner is affected instead
    self = 2,
    front_row = 3,
    two_front_rows = 4,
    back_row = 5,
    middle_row = 6,
    column = 7,
    own_column = 8,     ///< the column of the acting battler
    outer_columns = 9,  ///< the first and the third column
    area_and_behind = 10,
    row = 11,
    two_rows = 12,
    outer_pairs = 13,  ///< the first two areas of the front row and of the back row
    cross = 14,
    fixed_cross = 15,
    long_cross = 16,  ///< a cross that covers the whole column
    own_cross = 17,   ///< a cross around the acting battler
    neighbours = 18,  ///< the members of the party around the acting battler
    pair_in_row = 19,
    pair_in_column = 20,
    block = 21,    ///< two by two areas
    own_row = 22,  ///< the row of the acting battler
    side = 23,
    everyone = 24,
    front_rows = 25,  ///< of both sides
    ring = 26,        ///< the outer areas of the enemies' side
    diagonal_cross = 27,
    two_columns = 28,
};
}

/// Whether an action with this range is always aimed at the acting battler.
constexpr bool is_self_range(int range) {
    return range == range_code::self || range == range_code::single_or_summoner ||
           range == range_code::own_cross;
}
/// Whether a range covers only one or a few areas, at which the player can aim it freely.
constexpr bool is_aimed_range(int range) {
    return range == range_code::single ||
           (range >= range_code::column && range <= range_code::block);
}
/// Like `is_self_range`, but also true for the neighbours of the acting battler.
constexpr bool is_centred_on_actor(int range) {
    return is_self_range(range) || range == range_code::neighbours;
}

/// Returns the battlers that an action would reach from an area, in the order in which they would
/// be hit.
std::vector<int> battlers_in_range(const GameLib& app, const Action& action, BattleArea area,
                                   int range);

// The functions below work with the target list of the action, `btl_tag_set_tbl`. Its entries are
// in the order in which they were added.

/// Empties the target list.
void BtlTargetReset(GameLib& app);
/// Adds a battler to the target list and returns `idx`. The list has room for 500 entries.
int BtlTargetSet(GameLib& app, BattlerIndex idx);
/// Adds all battlers that a range covers around an area to the target list.
void BtlTargetSetRange(GameLib& app, BattleArea area, int range);
bool IsBtlTargetSetChr(const GameLib& app, BattlerIndex idx);
/// Return the battlers in the target list without duplicates, and their number.
std::vector<int> unique_targets(const GameLib& app);
int BtlTargetCountGet(const GameLib& app);  ///< not called yet

/// Returns the battler whose action is being prepared: the first one in the queue, or the one that
/// counterattacks.
BattlerIndex BtlAttackChrIdxGet(const GameLib& app);
/// Returns the range of the command that is being prepared. This is `range`, except for normal
/// attacks by the party's side, which have their own range.
int BtlAttackRangeChangeCheck(const GameLib& app, int actor, int range);
/// Returns the row of `skillTargetCheckAreaTbl` that contains the shape of a range.
int SkillTargetCheckAreaTblIdxGet(int range);
/// Returns which areas of a side a range covers when it is aimed at `area`. Areas are counted from
/// the first one of the side.
std::array<bool, 18> SkillTargetAreaWhetherSet(int range, BattleArea area, bool is_party_side);
/// Returns how many areas a row has on the side of this area: 6 for the party, 3 for the enemies.
int GetAreaYMax(BattleArea area);
/// Returns the first area on the side of this area.
constexpr int first_area_of_side(int area) { return area < kFirstEnemyArea ? 0 : kFirstEnemyArea; }

/// Return the first slot of a battler's side, and the slot after the last one.
int BtlTargetGroupStartGet(const GameLib& app, int target);
int BtlTargetGroupEndGet(const GameLib& app, int target);
/// Returns the first living battler from `first` on, or `first` if there is none.
BattlerIndex GetFastTargetIdx(const GameLib& app, int first, int end);
/// Returns the first living enemy in the order of areas, ignoring opened chests. If there is none,
/// returns the first enemy.
BattlerIndex BtlEmyFastAreaTargetGet(const GameLib& app);
/// Returns how many battlers of the party stand in the front row.
int GetForwardChrValue(const GameLib& app);

/// How to choose a replacement for a target that has fallen.
enum class TargetReplacement : int { first = 0, random = 1, front_row = 2 };
BattlerIndex BtlChangeDeathTarget(GameLib& app, int target, TargetReplacement mode);
/// Returns a random living battler of the party or of the enemies, or -1 if all have fallen.
BattlerIndex BtlRandomChrGet(GameLib& app, BattleSide side);

/// Returns how many of ATK, AGL, DEF and MND are raised or lowered.
int BtlStatusUpDownCountGet(const GameLib& app, BattlerIndex idx, StatDirection direction);

}  // namespace seirinki
