#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Why a battler leaves the battle.
enum class Defeat : int {
    fallen = 0,
    at_start = 1,  ///< the battle is won before it begins
    in_union = 2,  ///< merges with another enemy; gives no rewards
    was_down = 3,  ///< had already fallen before the battle began
};

/// Removes a battler from the battle: clears its HP, its place in the turn order and its areas. A
/// fallen enemy gives experience, gold and drops. Other battlers may fall with it, such as its
/// companions.
void BtlDeathSet(GameLib& app, int idx, Defeat how);

/// Whether the battle is won: either the only enemies left are closed chests, or something else has
/// ended the battle, such as the eighth turn of the practice battle.
bool BtlWinChk(GameLib& app);

/// Whether fallen enemies keep their areas in this battle, so that they can be revived.
bool IsRrevivalSkillUseBtl(const GameLib& app);
/// Return whether the battle against a group has no result screen, and whether the party may lose
/// it without a game over.
bool NonResultBtlChk(GroupNo group);
bool NonZenmetuBtlChk(GroupNo group);
/// Whether the party is fighting someone it cares about, so that it doesn't cheer after the
/// victory.
bool is_quiet_battle(const GameLib& app);
/// Whether fallen enemies stay on the ground in this battle, as people do, instead of fading out.
bool fallen_stay(const GameLib& app);

/// Whether all other enemies fall together with an enemy of this kind. Such an enemy fades out
/// slowly.
bool falls_with_all(int enemy);

}  // namespace seirinki
