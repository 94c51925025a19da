#pragma once

#include <vector>

#include "features/mission_rewards.h"

namespace seirinki {
struct GameLib;

// The battle pass: a hundred levels, each with a free reward and a premium reward. The player has
// to unlock the premium pass to get the premium rewards. Some rewards can be taken only once across
// all saves.

enum class Track : int { free, premium };

inline constexpr int kPassLevels = 100, kPassPointsPerLevel = 100, kPremiumPassPrice = 800;

int GetNowBtlPassLv(const GameLib& app);
/// Returns the points gained since the current level was reached, or `kPassPointsPerLevel` at the
/// last level.
int GetNowBtlPassExp(const GameLib& app);

/// Achievements that give points for the pass, with the number of points. Most points come from
/// story quests. This way, the party gets each reward at a time when it suits the party's strength.
/// Players who also do other things reach the last level by the end of the story.
enum class PassStep : int {
    story_quest = 100,
    request = 40,
    mission = 40,
    first_victory = 30,
    hunt = 15
};
void advance_pass(GameLib& app, PassStep step);
/// Starts counting story quests and the first victory of each day. Also copies the state of the
/// premium pass into each save. If the record that all saves share is lost, loading a save restores
/// the premium pass.
void pass_init(GameLib& app);
void BtlPassCounterAdd(GameLib& app, int points);
/// In older versions, story quests gave no points. If a save has fewer points than its finished
/// story quests are worth, raises the points to that number.
void count_story_for_pass(GameLib& app);
void count_victory_for_pass(GameLib& app);

bool IsPremiumPassOn(const GameLib& app);
/// Buys the premium pass. Returns false if the purchase couldn't be stored.
bool PremiumPassUnLock(GameLib& app);

/// Whether a reward has been taken. Levels start at 0.
bool IsEndBtlPass(const GameLib& app, int level, Track track);
/// Whether the player has reached the reward's level and can take the reward.
bool IsClearBtlPass(const GameLib& app, int level, Track track);
bool IsBtlPassMissionCleared(const GameLib& app);

Received BtlPassHousyuuSet(GameLib& app, int level, Track track);
/// Takes all available rewards for which there is room.
Received BtlPassHousyuuSet(GameLib& app);

}  // namespace seirinki
