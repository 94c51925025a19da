#include "activities/mission_rewards.h"

#include <algorithm>
#include <optional>

#include "activities/battle_pass.h"
#include "activities/feature_unlocks.h"
#include "activities/missions.h"
#include "activities/purchase.h"
#include "activities/rewards.h"
#include "data/tables/missions.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRewardGearLevel = 20;  ///< level of the weapons and armour among the rewards

const SharedReward* find_shared_reward(int mission) {
    const auto& all = GDAT::missionShareSaveReward;
    const auto found = std::ranges::find(all, mission, &SharedReward::id);
    return found == all.end() ? nullptr : &*found;
}

/// Returns the part of the list to which a mission belongs: 0 = reward available, 1 = in progress,
/// 2 = finished.
int reward_group(const GameLib& app, int mission) {
    if (is_reward_available(app, mission)) return 0;
    return IsEndMission(app, mission) ? 2 : 1;
}

void record_claimed_reward(GameLib& app, int mission) {
    constexpr int kMaxClears = 9'999;
    const PanelMission goal = GDAT::panelMissionData[mission];
    const int clears = std::min(GetMissionClearCount(app, mission) + 1, kMaxClears);
    set(app, saved::mission_clears[mission], clears);
    if (const SharedReward* shared_reward = find_shared_reward(mission))
        set(app, saved::sys_u16(shared_reward->byte), clears);
    const SavedValue progress = saved::mission_progress[mission];
    set(app, progress, clears < goal.limit ? get(app, progress) - goal.goal : goal.goal);
    add_pass_points(app, PassAchievement::mission);
}

}  // namespace

std::vector<int> TrophyListInit(const GameLib& app, int tab) {
    std::vector<int> missions;
    for (int i = 0; i < kMissionsPerTab; ++i) missions.push_back(tab * kMissionsPerTab + i);
    const auto progress_ratio = [&](int mission) {
        if (reward_group(app, mission) != 1) return 0.0;
        return static_cast<double>(get(app, saved::mission_progress[mission])) /
               GDAT::panelMissionData[mission].goal;
    };
    std::ranges::stable_sort(missions.begin(), missions.end() - 1, [&](int a, int b) {
        const int first = reward_group(app, a), second = reward_group(app, b);
        return first != second ? first < second : progress_ratio(a) > progress_ratio(b);
    });
    return missions;
}

std::vector<int> missions_with_reward(const GameLib& app) {
    std::vector<int> missions;
    for (int mission = 0; mission < GetMissionTabMax(app) * kMissionsPerTab; ++mission) {
        if (is_reward_available(app, mission)) missions.push_back(mission);
    }
    return missions;
}

bool has_available_rewards(const GameLib& app) {
    return PanelMissionAllChk(app) ||
           (is_feature_unlocked(app, MenuFeature::knitting) && IsBtlPassMissionCleared(app));
}

RewardResult MissionHousyuuSet(GameLib& app, const std::vector<int>& missions) {
    std::optional<Transaction> transaction;
    if (std::ranges::any_of(missions, find_shared_reward)) transaction.emplace(app);
    std::vector<ItemCount> rewards;
    for (const int mission : missions) {
        const PanelMission goal = GDAT::panelMissionData[mission];
        const ItemCount reward{goal.item, goal.count};
        while (is_reward_available(app, mission) && has_room_for(app, reward)) {
            give_reward(app, reward, kRewardGearLevel);
            record_claimed_reward(app, mission);
            rewards.push_back(reward);
        }
    }
    if (rewards.empty()) return RewardResult::no_room;
    if (transaction && !transaction->commit()) return RewardResult::not_stored;
    set_obtained_items(app, rewards);
    return RewardResult::received;
}

}  // namespace seirinki
