#pragma once

#include <vector>

#include "features/mission_rewards.h"

namespace seirinki {
struct GameLib;

// The battle pass: a hundred levels, each with a reward for everybody and one for those who have
// unlocked the premium pass. Some rewards can be taken only once, however many games are saved.

enum class Track : int { free, premium };

inline constexpr int kPassLevels = 100, kPassPointsPerLevel = 100, kPremiumPassPrice = 800;

int GetNowBtlPassLv(const GameLib& app);
/// Points gained within the level; the full `kPassPointsPerLevel` at the last one.
int GetNowBtlPassExp(const GameLib& app);

/// What brings points, and how many. Most come from the story's quests, so that the rewards suit
/// the party's strength when it gets there. A player who does other things as well reaches the last
/// level by the end of the story.
enum class PassStep : int {
    story_quest = 100,
    request = 40,
    mission = 40,
    first_victory = 30,
    hunt = 15
};
void advance_pass(GameLib& app, PassStep step);
/// Starts counting story quests and the first victory of each day. Also lets each saved game
/// remember the premium pass: when the record that all saved games share has lost it, loading a
/// game restores it.
void pass_init(GameLib& app);
void BtlPassCounterAdd(GameLib& app, int points);
/// Gives the points for finished story quests to games from a version in which the story brought
/// none.
void count_story_for_pass(GameLib& app);
void count_victory_for_pass(GameLib& app);

bool IsPremiumPassOn(const GameLib& app);
/// Buys the premium pass; false when that could not be stored.
bool PremiumPassUnLock(GameLib& app);

/// Whether a reward was taken. Levels count from 0.
bool IsEndBtlPass(const GameLib& app, int level, Track track);
/// Whether a reward's level is reached and the reward can be taken.
bool IsClearBtlPass(const GameLib& app, int level, Track track);
bool IsBtlPassMissionCleared(const GameLib& app);

/// Takes a reward.
Received BtlPassHousyuuSet(GameLib& app, int level, Track track);
/// Takes all rewards that wait, as far as there is room.
Received BtlPassHousyuuSet(GameLib& app);

}  // namespace seirinki
