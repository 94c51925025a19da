#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// Why a battler leaves the battle.
enum class Defeat : int {
    fallen = 0,
    at_start = 1,  ///< the battle is won before it is fought
    in_union = 2,  ///< becomes part of another enemy: nothing is earned
    was_down = 3,  ///< had fallen before the battle began
};

/// Removes a battler from the battle: its HP, its place in the order of turns and its areas. A
/// fallen enemy gives experience, gold and prizes. Other battlers may fall with it, such as its
/// companions.
void BtlDeathSet(GameLib& app, int idx, Defeat how);

/// Whether the battle is won: only closed chests are left of the enemies, or something else has
/// ended the battle, such as the eighth turn of the practice.
bool BtlWinChk(GameLib& app);

/// Whether fallen enemies keep their area in this battle, so that they may rise again.
bool IsRrevivalSkillUseBtl(const GameLib& app);
/// Whether the battle against a group has no result screen, and whether the party may lose it
/// without a game over.
bool NonResultBtlChk(GroupNo group);
bool NonZenmetuBtlChk(GroupNo group);
/// Whether the party fights somebody dear to it, so that it doesn't cheer after the victory.
bool is_quiet_battle(const GameLib& app);
/// Whether fallen enemies stay on the ground in this battle, as people do, instead of fading.
bool fallen_stay(const GameLib& app);

/// Whether all other enemies fall together with an enemy of this kind. Such an enemy fades slowly.
bool falls_with_all(int enemy);

}  // namespace seirinki
