#pragma once

#include <array>
#include <vector>

#include "common/numbers.h"

// Whom an action hits. Every action is aimed at one area; its range code says which areas around
// it, and so which battlers, it covers.

namespace seirinki {
struct Action;
struct GameLib;

/// Range codes with a rule of their own; the others cover the shape of
/// `SkillTargetCheckAreaTblIdxGet`.
namespace range_code {
enum : int {
    one = 0,
    supporter = 1,  ///< one, and for a companion whoever called it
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

/// Whom an action would reach from an area, in the order in which they would be hit.
std::vector<int> reached_by(const GameLib& app, const Action& action, AreaNo area, int range);

// The target list of the action: `btl_tag_set_tbl`, in the order of being added.

/// Empties it.
void BtlTargetReset(GameLib& app);
/// Adds a battler; the result is `idx`. 500 have room.
int BtlTargetSet(GameLib& app, BattlerNo idx);
/// Adds everybody whom a range covers around an area.
void BtlTargetSetRange(GameLib& app, AreaNo area, int range);
bool IsBtlTargetSetChr(const GameLib& app, BattlerNo idx);
/// The battlers in it, each once, and how many they are.
std::vector<int> targets_of(const GameLib& app);
int BtlTargetCountGet(const GameLib& app);  ///< nobody calls it yet

/// Whose action is being prepared: the head of the queue, or whoever strikes back.
BattlerNo BtlAttackChrIdxGet(const GameLib& app);
/// The range of the command being prepared: a member's normal attack has its own.
int BtlAttackRangeChangeCheck(const GameLib& app, int actor, int range);
/// The shape of a range (`skillTargetCheckAreaTbl`).
int SkillTargetCheckAreaTblIdxGet(int range);
/// The areas of one side that a range covers from one of them; areas count from the side's first.
std::array<bool, 18> SkillTargetAreaWhetherSet(int range, AreaNo area, bool party);
/// Areas side by side on this side: 6 or 3.
int GetAreaYMax(AreaNo area);

/// First battler and end of the side on which a battler stands.
int BtlTargetGroupStartGet(const GameLib& app, int target);
int BtlTargetGroupEndGet(const GameLib& app, int target);
/// The first living battler from `first` on, or `first`.
BattlerNo GetFastTargetIdx(const GameLib& app, int first, int end);
/// The living enemy on the first area, or the first enemy.
BattlerNo BtlEmyFastAreaTargetGet(const GameLib& app);
/// Members standing in the front row.
int GetForwardChrValue(const GameLib& app);

/// Whom to take when a target has fallen.
enum class Instead : int { first = 0, random = 1, front_row = 2 };
BattlerNo BtlChangeDeathTarget(GameLib& app, int target, Instead mode);
/// Anybody living of the party, or of the enemies; -1 when all are down.
BattlerNo BtlRandomChrGet(GameLib& app, bool enemies);

/// How many of ATK, AGL, DEF and MND are raised, or lowered.
int BtlStatusUpDownCountGet(const GameLib& app, BattlerNo idx, bool lowered);

}  // namespace seirinki
