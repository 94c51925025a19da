#include "features/missions.h"

#include <algorithm>

#include "data/tables/missions.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kPerTab = 10, kTabs = 4, kEndless = 10'000;

/// Whether the counter may not move any more.
bool IsMissionUpdateStop(const GameLib& app, int mission) {
    if (!IsClearMission(app, mission)) return false;
    const int limit = GDAT::panelMissionData[mission].limit;
    return limit != kEndless && get(app, place::mission_clears[mission]) + 1 >= limit;
}

}  // namespace

void PanelMissionCounterAdd(GameLib& app, int mission, int amount) {
    if (IsMissionUpdateStop(app, mission)) return;
    const Place progress = place::mission_progress[mission];
    const int goal = std::max(1, GDAT::panelMissionData[mission].goal);
    const int before = get(app, progress);
    set(app, progress, before + amount);
    if (IsMissionUpdateStop(app, mission)) set(app, progress, goal);

    const int reached = get(app, progress) / goal - before / goal;
    const int last_of_tab = mission / kPerTab * kPerTab + kPerTab - 1;
    if (reached > 0 && mission != last_of_tab) PanelMissionCounterAdd(app, last_of_tab, reached);
}

bool IsClearMission(const GameLib& app, int mission) {
    return get(app, place::mission_progress[mission]) >= GDAT::panelMissionData[mission].goal;
}

int GetMissionClearCount(const GameLib& app, int mission) {
    for (const SharedReward& shared : GDAT::missionShareSaveReward)
        if (shared.number == mission) return get(app, place::sys_u16(shared.byte));
    return get(app, place::mission_clears[mission]);
}

bool IsEndMission(const GameLib& app, int mission) {
    return GetMissionClearCount(app, mission) >= GDAT::panelMissionData[mission].limit;
}

bool PanelMissionAllChk(const GameLib& app) {
    const int open = GetMissionTabMax(app) * kPerTab;
    for (int mission = 0; mission < open; ++mission) {
        if (IsClearMission(app, mission) && !IsEndMission(app, mission)) return true;
    }
    return false;
}

int GetMissionTabMax(const GameLib& app) {
    int open = 1;
    while (open < kTabs && IsClearMission(app, open * kPerTab - 1)) ++open;
    return open;
}

}  // namespace seirinki
