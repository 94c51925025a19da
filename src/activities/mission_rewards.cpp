/*
 * Sorts the missions of a tab for display and pays out their rewards. `MissionHousyuuSet` gives a
 * reward, then records the claim, which raises the number of clears and uses up progress. It
 * repeats this until the mission has no reward left or the bag has no room. The checks for
 * available rewards come from the mission counters, so every claim must be recorded before the
 * next check.
 */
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

// Returns null for a mission that is counted per save. `MissionHousyuuSet` also uses this function
// as a yes-or-no test.
const SharedReward* find_shared_reward(int mission) {
    const auto& all = GDAT::missionShareSaveReward;
    const auto found = std::ranges::find(all, mission, &SharedReward::id);
    return found == all.end() ? nullptr : &*found;
}

/// The parts of the list of missions, from top to bottom.
enum class MissionGroup { reward_available, in_progress, finished };

// The order of the enumerators is the display order, because `TrophyListInit` compares them with
// `<`.
MissionGroup mission_group(const GameLib& app, int mission) {
    if (is_reward_available(app, mission)) return MissionGroup::reward_available;
    return IsEndMission(app, mission) ? MissionGroup::finished : MissionGroup::in_progress;
}

void record_claimed_reward(GameLib& app, int mission) {
    constexpr int kMaxClears = 9'999;
    const PanelMission data = GDAT::panelMissionData[mission];
    // The cap stays below 10'000, the limit that stands for unlimited clears, so such a mission
    // never counts as finished.
    const int clears = std::min(GetMissionClearCount(app, mission) + 1, kMaxClears);
    set(app, saved::mission_clears[mission], clears);
    if (const SharedReward* shared_reward = find_shared_reward(mission))
        set(app, saved::sys_u16(shared_reward->byte), clears);
    // With a goal of 10 and a progress of 13, a repeatable mission goes on with 3, while one that
    // has reached its limit is set to 10.
    const SavedValue progress = saved::mission_progress[mission];
    // Surplus progress counts for the next time. After the last time, the mission stays complete.
    const bool can_be_repeated = clears < data.limit;
    set(app, progress, can_be_repeated ? get(app, progress) - data.goal : data.goal);
    BtlPassCounterAdd(app, pass_points::mission);
}

}  // namespace

std::vector<int> TrophyListInit(const GameLib& app, int tab) {
    std::vector<int> missions;
    for (int i = 0; i < kMissionsPerTab; ++i) missions.push_back(tab * kMissionsPerTab + i);
    // Only missions in progress are compared by ratio. The others all get 0, so the stable sort
    // keeps them in numerical order. The cast avoids integer division, which would turn 3 of 10
    // into 0.
    const auto progress_ratio = [&](int mission) {
        if (mission_group(app, mission) != MissionGroup::in_progress) return 0.0;
        return static_cast<double>(get(app, saved::mission_progress[mission])) /
               GDAT::panelMissionData[mission].goal;
    };
    // The mission to complete all others stays at the end.
    std::ranges::stable_sort(missions.begin(), missions.end() - 1, [&](int a, int b) {
        const MissionGroup first = mission_group(app, a), second = mission_group(app, b);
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
           (is_feature_unlocked(app, MenuFeature::battle_pass) && IsBtlPassMissionCleared(app));
}

RewardResult MissionHousyuuSet(GameLib& app, const std::vector<int>& missions) {
    std::optional<Transaction> transaction;  // for rewards that are counted for all saves together
    // Must be opened before the first reward is given, so that the commit below covers the rewards
    // and the shared counters.
    if (std::ranges::any_of(missions, find_shared_reward)) transaction.emplace(app);
    std::vector<ItemCount> rewards;
    for (const int mission : missions) {
        const PanelMission data = GDAT::panelMissionData[mission];
        const ItemCount reward{data.item, data.count};
        // A mission can pay several times in one call: with a goal of 10, a progress of 25 and no
        // limit, it gives two rewards and keeps 5. Room is checked again each time, because the
        // previous reward may have filled the bag.
        while (is_reward_available(app, mission) && has_room_for(app, reward)) {
            give_reward(app, reward, kRewardGearLevel);
            record_claimed_reward(app, mission);
            rewards.push_back(reward);
        }
    }
    if (rewards.empty()) return RewardResult::no_room;
    // Returns before the obtained items are set, so a failed commit reports none.
    if (transaction && !transaction->commit()) return RewardResult::not_stored;
    set_obtained_items(app, rewards);
    return RewardResult::received;
}

}  // namespace seirinki
