#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// Arenas. Their four cups are fought by events, see `recipes.txt`; メテオジム, three teams at a
// level that the player chooses, has a screen. Its levels open one after the other.

/// A victory in a series of five: the arena remembers how far the party has come.
void count_arena_win(GameLib& app);

int GetArenaSelectMax(const GameLib& app);  ///< levels open now
/// Those that victories can open: the last two wait for the ending.
int GetArenaLevelNum(const GameLib& app);
bool ChkArenaClear(const GameLib& app, int level);
int GetArenaLvCap(int level);  ///< -1 beyond the last
/// How strong everybody is whom the party meets in a trial; -1 in all other battles.
int trial_level(const GameLib& app);
/// Who loses to its first team and tries again begins with that one; later on, with the same team.
bool is_first_of_trial(const GameLib& app);
std::string GetArenaTeamName(int level, int team);
int GetArenaCoin(int level);
/// The level that a piece has when an event gives it away as a prize; 0 for any other.
int GetArenaBuguSetLv(int item);

/// What the event finds when the screen has closed: a level, or that nobody wants to fight.
void choose_trial(GameLib& app, int level);
inline constexpr int kNoTrial = 99;

}  // namespace seirinki
