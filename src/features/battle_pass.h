#pragma once

#include <vector>

#include "features/mission_rewards.h"

namespace seirinki {
struct GameLib;

// The battle pass: a hundred levels, each with a reward for everybody and one for those who have
// unlocked the premium pass. Some rewards are there once for all saved games.

enum class Track : int { free, premium };

inline constexpr int kPassLevels = 100, kPassPointsPerLevel = 100, kPremiumPassPrice = 800;

int GetNowBtlPassLv(const GameLib& app);
/// Points within the level; all of them at the last one.
int GetNowBtlPassExp(const GameLib& app);

/// What brings points. The story's quests are most of them, so that the rewards suit the party that
/// gets there; whoever looks around as well is done when the story is.
enum class PassStep : int {
    story_quest = 100,
    request = 40,
    mission = 40,
    first_victory = 30,
    hunt = 15
};
void advance_pass(GameLib& app, PassStep step);
/// Counts story quests and the first victory of each day. Saved games remember the premium pass, and
/// give it back when the record that all share has lost it.
void pass_init(GameLib& app);
void BtlPassCounterAdd(GameLib& app, int points);
/// Gives games that were begun before the story counted what it is worth.
void count_story_for_pass(GameLib& app);
void count_victory_for_pass(GameLib& app);

bool IsPremiumPassOn(const GameLib& app);
/// Pays for it; false when that could not be stored.
bool PremiumPassUnLock(GameLib& app);

/// Taken, by level from 0.
bool IsEndBtlPass(const GameLib& app, int level, Track track);
/// It is reached and can be taken.
bool IsClearBtlPass(const GameLib& app, int level, Track track);
bool IsBtlPassMissionCleared(const GameLib& app);

/// Takes a reward.
Received BtlPassHousyuuSet(GameLib& app, int level, Track track);
/// Takes all that wait, as far as there is room.
Received BtlPassHousyuuSet(GameLib& app);

}  // namespace seirinki
