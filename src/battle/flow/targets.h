#pragma once

#include <array>
#include <vector>

#include "common/numbers.h"

// The battlers that an action hits. Every action is aimed at one area; its range code says which
// areas around it, and so which battlers, it covers.

namespace seirinki {
struct Action;
struct GameLib;

/// Range codes with a rule of their own; all others cover the shape that
/// `SkillTargetCheckAreaTblIdxGet` finds.
namespace range_code {
enum : int {
    one = 0,
    supporter = 1,  ///< one battler; instead of a companion the member who called it
    one_other = 2,
    column = 7,
    row = 11,
    neighbours = 18,
    block = 21,
    side = 23,
    everybody = 24,
    front = 25,
};
}

/// The battlers that an action would reach from an area, in the order in which they would be hit.
std::vector<int> reached_by(const GameLib& app, const Action& action, AreaNo area, int range);

// The target list of the action: `btl_tag_set_tbl`, in the order of being added.

/// Empties the target list.
void BtlTargetReset(GameLib& app);
/// Adds a battler and returns `idx`. The list has room for 500.
int BtlTargetSet(GameLib& app, BattlerNo idx);
/// Adds all battlers that a range covers around an area.
void BtlTargetSetRange(GameLib& app, AreaNo area, int range);
bool IsBtlTargetSetChr(const GameLib& app, BattlerNo idx);
/// The battlers in the target list, each once, and how many they are.
std::vector<int> targets_of(const GameLib& app);
int BtlTargetCountGet(const GameLib& app);  ///< nobody calls it yet

/// The battler whose action is being prepared: the head of the queue, or the one that strikes back.
BattlerNo BtlAttackChrIdxGet(const GameLib& app);
/// The range of the command being prepared: `range`, except for normal attacks of the party's side,
/// which have their own.
int BtlAttackRangeChangeCheck(const GameLib& app, int actor, int range);
/// The row of `skillTargetCheckAreaTbl` with the shape of a range.
int SkillTargetCheckAreaTblIdxGet(int range);
/// The areas of one side that a range covers from one of them; areas count from the side's first.
std::array<bool, 18> SkillTargetAreaWhetherSet(int range, AreaNo area, bool party);
/// How many areas lie side by side on the side of this area: 6 for the party, 3 for the enemies.
int GetAreaYMax(AreaNo area);

/// The first slot of the side on which a battler stands, and the slot after its last one.
int BtlTargetGroupStartGet(const GameLib& app, int target);
int BtlTargetGroupEndGet(const GameLib& app, int target);
/// The first living battler from `first` on, or `first`.
BattlerNo GetFastTargetIdx(const GameLib& app, int first, int end);
/// The first living enemy in the order of areas, without opened chests; else the first enemy.
BattlerNo BtlEmyFastAreaTargetGet(const GameLib& app);
/// How many battlers of the party stand in the front row.
int GetForwardChrValue(const GameLib& app);

/// Which battler replaces a target that has fallen.
enum class Instead : int { first = 0, random = 1, front_row = 2 };
BattlerNo BtlChangeDeathTarget(GameLib& app, int target, Instead mode);
/// A random living battler of the party, or of the enemies; -1 when all have fallen.
BattlerNo BtlRandomChrGet(GameLib& app, bool enemies);

/// How many of ATK, AGL, DEF and MND are raised, or lowered.
int BtlStatusUpDownCountGet(const GameLib& app, BattlerNo idx, bool lowered);

}  // namespace seirinki
