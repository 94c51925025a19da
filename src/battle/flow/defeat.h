#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Why a battler leaves.
enum class Defeat : int {
    fallen = 0,
    at_start = 1,  ///< the battle is won before it is fought
    in_union = 2,  ///< becomes part of another enemy: nothing is earned
    was_down = 3,  ///< lay there already when the battle began
};

/// Takes a battler out of the battle: its HP, its place in the order of turns and its areas. An
/// enemy leaves what it is worth. Others may fall with it.
void BtlDeathSet(GameLib& app, int idx, Defeat how);

/// Whether the battle is won: nobody stands but closed chests, or it ends by force.
bool BtlWinChk(GameLib& app);

/// Battles in which the fallen keep their area.
bool IsRrevivalSkillUseBtl(const GameLib& app);
/// Battles without a result screen, and those that may be lost.
bool NonResultBtlChk(GroupNo group);
bool NonZenmetuBtlChk(GroupNo group);
/// Battles against somebody dear, after which nobody cheers.
bool is_quiet_battle(const GameLib& app);
/// Whoever falls there stays lying instead of fading, as people do.
bool fallen_stay(const GameLib& app);

/// Whether all others fall with an enemy of this kind. It fades slowly.
bool falls_with_all(int enemy);

}  // namespace seirinki
