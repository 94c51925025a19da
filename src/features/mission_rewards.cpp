/*
 * Orders missions for display and pays out their rewards. `MissionHousyuuSet` gives a reward, and
 * `count_reward` then raises the clear count and lowers the progress, which decides through
 * `reward_waits` whether the same mission pays again. Missions listed in `missionShareSaveReward`
 * also keep their count in the data shared by all saved games, so their rewards go through a
 * `Purchase`.
 */
#include "features/mission_rewards.h"

#include <algorithm>
#include <optional>

#include "data/tables/missions.h"
#include "features/battle_pass.h"
#include "features/missions.h"
#include "features/offers.h"
#include "features/purchase.h"
#include "features/rewards.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kStrength = 20;  ///< level of the weapons and armour among the rewards

const SharedReward* shared(int mission) {
    const auto& all = GDAT::missionShareSaveReward;
    const auto found = std::ranges::find(all, mission, &SharedReward::number);
    return found == all.end() ? nullptr : &*found;
}

/// Returns the part of the list to which a mission belongs: 0 = reward available, 1 = in progress,
/// 2 = finished.
int group(const GameLib& app, int mission) {
    if (reward_waits(app, mission)) return 0;
    return IsEndMission(app, mission) ? 2 : 1;
}

void count_reward(GameLib& app, int mission) {
    // Stays below the limit of 10'000 that marks endless missions, so these never count as
    // finished.
    constexpr int kMostClears = 9'999;
    const PanelMission goal = GDAT::panelMissionData[mission];
    const int clears = std::min(GetMissionClearCount(app, mission) + 1, kMostClears);
    set(app, place::mission_clears[mission], clears);
    // A shared mission is counted in both places: `GetMissionClearCount` reads the shared number,
    // while the check that stops the counter reads the one of this saved game.
    if (const SharedReward* one = shared(mission)) set(app, place::sys_u16(one->byte), clears);
    // Progress beyond the goal is kept for the next round: with a goal of 10, a progress of 23
    // becomes 13 and pays again, then 3. After the last clear it stays at the goal, so the mission
    // still counts as complete.
    const Place progress = place::mission_progress[mission];
    set(app, progress, clears < goal.limit ? get(app, progress) - goal.goal : goal.goal);
    advance_pass(app, PassStep::mission);
}

}  // namespace

std::vector<int> TrophyListInit(const GameLib& app, int tab) {
    std::vector<int> missions;
    for (int i = 0; i < kMissionsPerTab; ++i) missions.push_back(tab * kMissionsPerTab + i);
    const auto share = [&](int mission) {
        // Missions in the other groups all get the same share, so the stable sort leaves them in
        // the order of their numbers.
        if (group(app, mission) != 1) return 0.0;
        return static_cast<double>(get(app, place::mission_progress[mission])) /
               GDAT::panelMissionData[mission].goal;
    };
    // The last mission is left out of the sorting. Among those in progress, 9 of 10 comes before
    // 30 of 60.
    std::ranges::stable_sort(missions.begin(), missions.end() - 1, [&](int a, int b) {
        const int first = group(app, a), second = group(app, b);
        return first != second ? first < second : share(a) > share(b);
    });
    return missions;
}

std::vector<int> waiting_missions(const GameLib& app) {
    std::vector<int> missions;
    for (int mission = 0; mission < GetMissionTabMax(app) * kMissionsPerTab; ++mission) {
        if (reward_waits(app, mission)) missions.push_back(mission);
    }
    return missions;
}

bool rewards_wait(const GameLib& app) {
    // Rewards of the battle pass count only while its offer is shown.
    return PanelMissionAllChk(app) ||
           (is_shown(app, Offer::knitting) && IsBtlPassMissionCleared(app));
}

Received MissionHousyuuSet(GameLib& app, const std::vector<int>& missions) {
    std::optional<Purchase> together;
    // One shared mission is enough to put all rewards of this call into the purchase, which must
    // be open before the first is given.
    if (std::ranges::any_of(missions, shared)) together.emplace(app);
    std::vector<ItemCount> rewards;
    for (const int mission : missions) {
        const PanelMission goal = GDAT::panelMissionData[mission];
        const ItemCount reward{goal.item, goal.count};
        // A repeatable mission can pay several times in one call. Room is checked anew each time,
        // because each reward may fill the bag; a mission without room doesn't hold up the next
        // ones.
        while (reward_waits(app, mission) && has_room(app, reward)) {
            give(app, reward, kStrength);
            count_reward(app, mission);
            rewards.push_back(reward);
        }
    }
    // Also the answer when the list is empty or none of its rewards waits.
    if (rewards.empty()) return Received::no_room;
    if (together && !together->keep()) return Received::not_stored;
    // Listed only after storing has succeeded, so the player isn't shown rewards that weren't
    // kept.
    list_obtained(app, rewards);
    return Received::taken;
}

}  // namespace seirinki
