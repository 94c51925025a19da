/*
 * Turns the player's deeds into mission progress and answers whether missions are complete,
 * finished or waiting to pay. `missions_init` registers `count`, which looks up the missions of a
 * deed and passes each to `PanelMissionCounterAdd`. Completing a mission there also advances the
 * last mission of its tab, and completing that one opens the next tab. The progress stays at or
 * above the goal until the reward is taken.
 */
#include "features/missions.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "common/deeds.h"
#include "data/tables/missions.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTabs = 4, kEndless = 10'000;

/// Whether the counter of a mission has stopped, because the mission is complete and can't be
/// repeated.
bool IsMissionUpdateStop(const GameLib& app, int mission) {
    if (!IsClearMission(app, mission)) return false;
    const int limit = GDAT::panelMissionData[mission].limit;
    // The clear that waits for its reward isn't in the count yet, hence the 1. With a limit of 3
    // and 1 clear, a complete mission goes on counting (2 < 3); with 2 clears it stops.
    return limit != kEndless && get(app, place::mission_clears[mission]) + 1 >= limit;
}

/// The missions that make progress when the player does a certain thing, such as changing the
/// options.
struct Counted {
    Deed deed;
    // A shorter list must end with -1, because places left out would be 0 and count for mission 0.
    // A full list of four needs no end mark.
    std::array<int, 4> missions;  ///< -1 = no more missions
};
// Each deed may have only one row, because the search stops at the first match.
constexpr Counted kCounted[] = {
    {Deed::changed_options, {mission::options, -1}},
    {Deed::read_help, {mission::help, -1}},
    {Deed::changed_tactics, {mission::tactics, -1}},
    {Deed::played_roulette, {mission::roulette, -1}},
    {Deed::bought, {mission::shopping, -1}},
    {Deed::exchanged_ring, {mission::ring_exchange, -1}},
    {Deed::filled_pot, {mission::pot, -1}},
    {Deed::gained_element, {mission::elements_10, mission::elements_35, mission::elements_60, -1}},
    {Deed::did_request, {mission::sub_quests_3, mission::sub_quests_8, mission::sub_quests_15, -1}},
    {Deed::won_arena_1, {mission::arena_1, -1}},
    {Deed::won_arena_2, {mission::arena_2, -1}},
    {Deed::won_arena_3, {mission::arena_3, -1}},
    {Deed::defeated_enemy, {mission::enemies_150, mission::enemies_400, mission::enemies_1000, -1}},
    {Deed::defeated_grand_enemy, {mission::grand_enemies, -1}},
    {Deed::met_monster, {mission::monsters_35, mission::monsters_90, -1}},
    {Deed::opened_box, {mission::boxes_30, mission::boxes_75, mission::boxes_150, -1}},
    {Deed::used_energy_skill, {mission::energy_skills, -1}},
    {Deed::used_break_skill,
     {mission::break_skills_3, mission::break_skills_10, mission::break_skills_45,
      mission::break_skills_120}},
    {Deed::learned_compound, {mission::compound_1, mission::compound_4, mission::compound_8, -1}},
    {Deed::changed_formation,
     {mission::formations_3, mission::formations_10, mission::formations_25, -1}},
};

void count(GameLib& app, Deed deed, int times) {
    const auto counted = std::ranges::find(kCounted, deed, &Counted::deed);
    if (counted == std::end(kCounted)) return;
    for (const int mission : counted->missions) {
        if (mission < 0) return;
        PanelMissionCounterAdd(app, mission, times);
    }
}

}  // namespace

void missions_init() { count_deeds(count); }

void PanelMissionCounterAdd(GameLib& app, int mission, int amount) {
    if (IsMissionUpdateStop(app, mission)) return;
    const Place progress = place::mission_progress[mission];
    // At least 1, because the goal is a divisor below.
    const int goal = std::max(1, GDAT::panelMissionData[mission].goal);
    const int before = get(app, progress);
    set(app, progress, before + amount);
    // On the last round, progress beyond the goal is dropped. On earlier rounds it stays and
    // counts towards the next reward.
    if (IsMissionUpdateStop(app, mission)) set(app, progress, goal);

    // The number of times that this call has reached the goal. With a goal of 10, going from 8 to
    // 33 gives 3 - 0 = 3, while going from 12 to 17 gives 1 - 1 = 0, so a completion isn't counted
    // twice.
    const int reached = get(app, progress) / goal - before / goal;
    // The division rounds down to the first mission of the tab. If a tab had 10 missions, mission
    // 13 would lead to 10 + 9 = 19.
    const int last_of_tab = mission / kMissionsPerTab * kMissionsPerTab + kMissionsPerTab - 1;
    // The last mission doesn't advance itself, so the recursion ends after one step.
    if (reached > 0 && mission != last_of_tab) PanelMissionCounterAdd(app, last_of_tab, reached);
}

bool IsClearMission(const GameLib& app, int mission) {
    return get(app, place::mission_progress[mission]) >= GDAT::panelMissionData[mission].goal;
}

int GetMissionClearCount(const GameLib& app, int mission) {
    // For missions that pay once for all saved games, the shared count decides, so a reward taken
    // in one game is also finished in the others.
    for (const SharedReward& shared : GDAT::missionShareSaveReward)
        if (shared.number == mission) return get(app, place::sys_u16(shared.byte));
    return get(app, place::mission_clears[mission]);
}

bool IsEndMission(const GameLib& app, int mission) {
    return GetMissionClearCount(app, mission) >= GDAT::panelMissionData[mission].limit;
}

bool reward_waits(const GameLib& app, int mission) {
    return IsClearMission(app, mission) && !IsEndMission(app, mission);
}

bool PanelMissionAllChk(const GameLib& app) {
    const int open = GetMissionTabMax(app) * kMissionsPerTab;
    // Missions of closed tabs can already make progress, but their rewards aren't reported until
    // the tab opens.
    for (int mission = 0; mission < open; ++mission) {
        if (reward_waits(app, mission)) return true;
    }
    return false;
}

int GetMissionTabMax(const GameLib& app) {
    // The first tab is open from the start, and each further one as soon as the last mission
    // before it is complete, even if its reward hasn't been taken. The search ends at the first
    // closed tab, so no tab can be skipped.
    int open = 1;
    while (open < kTabs && IsClearMission(app, open * kMissionsPerTab - 1)) ++open;
    return open;
}

}  // namespace seirinki
