#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// Arenas. Events run the battles of the four cups, see `recipes.txt`. メテオジム has a screen of
// its own: there the party fights a trial, three teams at a level that the player chooses. Its
// levels open one after the other.

/// Counts a victory in a cup's series of five battles: the saved game keeps the most that the party
/// has won in a row.
void count_arena_win(GameLib& app);

int GetArenaSelectMax(const GameLib& app);  ///< levels open now
/// How many levels victories can open: all but the last two until the player has seen the ending.
int GetArenaLevelNum(const GameLib& app);
bool ChkArenaClear(const GameLib& app, int level);
int GetArenaLvCap(int level);  ///< the level of a trial's enemies; -1 beyond the last trial
/// The level of all enemies if this battle belongs to a trial, else -1.
int trial_level(const GameLib& app);
/// Whether this is the first battle of a trial. After a defeat in it the party starts again with
/// the first team; after a defeat in a later battle it meets the same team again.
bool is_first_of_trial(const GameLib& app);
std::string GetArenaTeamName(int level, int team);
int GetArenaCoin(int level);
/// The level that a weapon or armour has when an event gives it away as a prize; 0 for any other
/// item.
int GetArenaBuguSetLv(int item);

/// Tells the event that opened the screen what the player has chosen: a level, or `kNoTrial` for no
/// battle.
void choose_trial(GameLib& app, int level);
inline constexpr int kNoTrial = 99;

}  // namespace seirinki
