#pragma once

#include <vector>

#include "activities/mission_rewards.h"

namespace seirinki {
struct GameLib;

// The battle pass: a hundred levels, each with a free reward and a premium reward. The player has
// to unlock the premium pass to get the premium rewards. Some rewards can be taken only once across
// all saves. The game shows the pass as a red piece of knitting that grows with each level.

enum class PassTier : int { free, premium };

inline constexpr int kPassLevels = 100, kPassPointsPerLevel = 100, kPremiumPassPrice = 800;

int GetNowBtlPassLv(const GameLib& app);
/// Returns the points gained since the current level was reached, or `kPassPointsPerLevel` at the
/// last level.
int GetNowBtlPassExp(const GameLib& app);

/// The points that each achievement gives for the pass. Most points come from story quests. This
/// way, the party gets each reward at a time when it suits the party's strength. Players who also
/// do other things reach the last level by the end of the story.
namespace pass_points {
inline constexpr int story_quest = 100, sub_quest = 40, mission = 40, first_victory = 30,
                     daily_quest = 15;
}
void BtlPassCounterAdd(GameLib& app, int points);
/// Starts counting story quests and the first victory of each day. Also copies the state of the
/// premium pass into each save. If the record that all saves share is lost, loading a save restores
/// the premium pass.
void battle_pass_init(GameLib& app);
/// In older versions, story quests gave no points. If a save has fewer points than its finished
/// story quests are worth, raises the points to that number.
void update_story_pass_points(GameLib& app);
void add_daily_victory_points(GameLib& app);

bool IsPremiumPassOn(const GameLib& app);
/// Buys the premium pass. Returns false if the purchase couldn't be stored.
bool PremiumPassUnLock(GameLib& app);

/// Whether a reward has been taken. Levels start at 0.
bool IsEndBtlPass(const GameLib& app, int level, PassTier tier);
/// Whether the player has reached the reward's level and can take the reward.
bool IsClearBtlPass(const GameLib& app, int level, PassTier tier);
bool IsBtlPassMissionCleared(const GameLib& app);

RewardResult BtlPassHousyuuSet(GameLib& app, int level, PassTier tier);
/// Takes all available rewards for which there is room.
RewardResult BtlPassHousyuuSet(GameLib& app);

}  // namespace seirinki
