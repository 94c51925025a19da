#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The arenas. The four cups are run by event scripts (see `macros.txt`). The arena メテオジム has
// its own screen, where the player selects the level of a trial: a series of battles against three
// teams. Winning a trial unlocks the next level.

/// Counts a victory in a cup's series of five battles. The save stores the highest number of
/// victories in a row.
void record_arena_win(GameLib& app);

int GetArenaSelectMax(const GameLib& app);  ///< number of unlocked trial levels
/// Returns the number of levels that victories can unlock. The last two levels are only included
/// once the player has seen the ending.
int GetArenaLevelNum(const GameLib& app);
bool ChkArenaClear(const GameLib& app, int level);
int GetArenaLvCap(int level);  ///< level of the enemies in a trial, or -1 if there is no such trial
/// Returns the level of all enemies if this battle belongs to a trial, otherwise -1.
int trial_enemy_level(const GameLib& app);
/// Whether this is the first battle of a trial. If the party loses it, the trial starts again with
/// the first team. If the party loses a later battle, it fights the same team again.
bool is_first_trial_battle(const GameLib& app);
std::string GetArenaTeamName(int level, int team);
int GetArenaCoin(int level);
/// Returns the level of a weapon or armour that an event gives as a prize, or 0 for any other item.
int GetArenaBuguSetLv(int item);

/// Stores the player's choice for the event that opened the screen: a level, or `kNoTrial` for no
/// battle.
void choose_trial(GameLib& app, int level);
inline constexpr int kNoTrial = 99;

}  // namespace seirinki
