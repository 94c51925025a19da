#pragma once

#include <array>
#include <vector>

#include "common/number_types.h"

// The battlers that an action hits. Every action is aimed at one area. Its range code determines
// which areas around that one it covers, and therefore which battlers.

namespace seirinki {
struct Action;
struct GameLib;

/// Range codes with special rules. All others cover the shape that `SkillTargetCheckAreaTblIdxGet`
/// finds.
namespace range_code {
enum : int {
    single = 0,
    single_or_summoner =
        1,  ///< one battler; if it is a companion, its summoner is affected instead
    self = 2,
    column = 7,
    row = 11,
    neighbours = 18,
    block = 21,
    side = 23,
    everyone = 24,
    front_rows = 25,
};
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
BattlerIndex BtlRandomChrGet(GameLib& app, bool is_enemy_side);

/// Returns how many of ATK, AGL, DEF and MND are raised or, if `lowered` is true, lowered.
int BtlStatusUpDownCountGet(const GameLib& app, BattlerIndex idx, bool lowered);

}  // namespace seirinki
