#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Why a battler leaves the battle.
enum class DefeatReason : int {
    defeated = 0,
    instant_win = 1,       ///< the battle is won before it begins
    merged = 2,            ///< merges with another enemy; gives no rewards
    already_defeated = 3,  ///< had already fallen before the battle began
};

/// Removes a battler from the battle: clears its HP, its place in the turn order and its areas. A
/// fallen enemy gives experience, gold and drops. Other battlers may fall with it, such as its
/// companions.
void BtlDeathSet(GameLib& app, int idx, DefeatReason reason);

/// Whether the battle is won: either the only enemies left are closed chests, or something else has
/// ended the battle, such as the eighth turn of the practice battle.
bool BtlWinChk(GameLib& app);

/// Whether fallen enemies keep their areas in this battle, so that they can be revived.
bool IsRrevivalSkillUseBtl(const GameLib& app);
/// Return whether the battle against a group has no result screen, and whether the party may lose
/// it without a game over.
bool NonResultBtlChk(EnemyGroupId group);
bool NonZenmetuBtlChk(EnemyGroupId group);
/// Whether the party is fighting someone it cares about, so that it doesn't cheer after the
/// victory.
bool is_quiet_battle(const GameLib& app);
/// Whether fallen enemies stay on the ground in this battle, as people do, instead of fading out.
bool defeated_enemies_stay(const GameLib& app);

/// Whether all other enemies fall together with an enemy of this kind. Such an enemy fades out
/// slowly.
bool is_core_enemy(int kind);

}  // namespace seirinki
