/*
 * Counts progress towards missions and answers whether they are complete, finished or have a
 * reward to take. Counted actions arrive through the callback that `missions_init` registers, are
 * looked up in a table, and end in `PanelMissionCounterAdd`. Completing a mission there also
 * advances the last mission of its tab, whose completion unlocks the next tab. Progress and clears
 * are stored separately: progress shows whether the goal is met, and clears show how many rewards
 * have been taken.
 */
#include "activities/missions.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "common/counted_actions.h"
#include "data/tables/missions.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMissionTabs = 4, kUnlimitedClears = 10'000;

/// Whether the counter of a mission has stopped, because the mission is complete and can't be
/// repeated.
bool IsMissionUpdateStop(const GameLib& app, int mission) {
    if (!IsClearMission(app, mission)) return false;
    const int limit = GDAT::panelMissionData[mission].limit;
    // The completions whose reward has been taken, and the current one.
    const int completions = get(app, saved::mission_clears[mission]) + 1;
    // With a limit of 3 and two rewards taken, a complete mission stops. With one reward taken it
    // goes on, so that surplus progress counts towards the third completion.
    return limit != kUnlimitedClears && completions >= limit;
}

/// The missions that make progress when the player does a certain thing, such as changing the
/// options.
struct CountedMissions {
    CountedAction action;
    std::array<int, 4> missions;  ///< -1 = no more missions
};
// Shorter lists need the -1, because the array fills missing entries with 0, which is the number
// of `mission::options`. A list of four needs no end mark.
constexpr CountedMissions kCountedMissions[] = {
    {CountedAction::changed_options, {mission::options, -1}},
    {CountedAction::read_help, {mission::help, -1}},
    {CountedAction::changed_tactics, {mission::tactics, -1}},
    {CountedAction::played_roulette, {mission::roulette, -1}},
    {CountedAction::bought_item, {mission::shopping, -1}},
    {CountedAction::exchanged_ring, {mission::ring_exchange, -1}},
    {CountedAction::filled_pot, {mission::pot, -1}},
    {CountedAction::gained_element,
     {mission::elements_10, mission::elements_35, mission::elements_60, -1}},
    {CountedAction::completed_request,
     {mission::sub_quests_3, mission::sub_quests_8, mission::sub_quests_15, -1}},
    {CountedAction::won_arena_1, {mission::arena_1, -1}},
    {CountedAction::won_arena_2, {mission::arena_2, -1}},
    {CountedAction::won_arena_3, {mission::arena_3, -1}},
    {CountedAction::defeated_enemy,
     {mission::enemies_150, mission::enemies_400, mission::enemies_1000, -1}},
    {CountedAction::defeated_variant, {mission::defeated_variants, -1}},
    {CountedAction::met_monster, {mission::monsters_35, mission::monsters_90, -1}},
    {CountedAction::opened_treasure_box,
     {mission::boxes_30, mission::boxes_75, mission::boxes_150, -1}},
    {CountedAction::used_energy_skill, {mission::energy_skills, -1}},
    {CountedAction::used_break_skill,
     {mission::break_skills_3, mission::break_skills_10, mission::break_skills_45,
      mission::break_skills_120}},
    {CountedAction::learned_compound_skill,
     {mission::compound_1, mission::compound_4, mission::compound_8, -1}},
    {CountedAction::changed_formation,
     {mission::formations_3, mission::formations_10, mission::formations_25, -1}},
};

void count_mission_progress(GameLib& app, CountedAction action, int times) {
    const auto entry = std::ranges::find(kCountedMissions, action, &CountedMissions::action);
    // Actions that no mission counts, such as `dealt_record_damage`, end here.
    if (entry == std::end(kCountedMissions)) return;
    for (const int mission : entry->missions) {
        if (mission < 0) return;
        PanelMissionCounterAdd(app, mission, times);
    }
}

}  // namespace

void missions_init() { on_counted_action(count_mission_progress); }

void PanelMissionCounterAdd(GameLib& app, int mission, int amount) {
    if (IsMissionUpdateStop(app, mission)) return;
    const SavedValue progress = saved::mission_progress[mission];
    // Keeps the divisions below from dividing by 0.
    const int goal = std::max(1, GDAT::panelMissionData[mission].goal);
    // Kept to find how often this call reaches the goal: going from 8 to 23 with a goal of 10
    // gives 23 / 10 - 8 / 10 = 2 completions.
    const int before = get(app, progress);
    set(app, progress, before + amount);
    // Asked again because the addition may have completed the mission for the last time. With a
    // limit of 1 and a goal of 10, a progress of 14 is then set back to 10.
    const bool is_last_completion = IsMissionUpdateStop(app, mission);
    if (is_last_completion) set(app, progress, goal);  // surplus progress can't count any more

    // The last mission of each tab is to complete the others.
    const int completions = get(app, progress) / goal - before / goal;
    const int tab = mission / kMissionsPerTab;
    // Mission 13 is in tab 1, whose last mission is 19. The comparison below keeps that mission
    // from counting itself, so the recursion is one level deep.
    const int tab_mission = (tab + 1) * kMissionsPerTab - 1;
    if (completions > 0 && mission != tab_mission)
        PanelMissionCounterAdd(app, tab_mission, completions);
}

bool IsClearMission(const GameLib& app, int mission) {
    return get(app, saved::mission_progress[mission]) >= GDAT::panelMissionData[mission].goal;
}

int GetMissionClearCount(const GameLib& app, int mission) {
    // The shared counter takes precedence, so a reward taken in one save also counts as taken in
    // the others.
    for (const SharedReward& shared : GDAT::missionShareSaveReward)
        if (shared.id == mission) return get(app, saved::sys_u16(shared.byte));
    return get(app, saved::mission_clears[mission]);
}

bool IsEndMission(const GameLib& app, int mission) {
    return GetMissionClearCount(app, mission) >= GDAT::panelMissionData[mission].limit;
}

bool is_reward_available(const GameLib& app, int mission) {
    // A finished mission keeps its progress at the goal, so being complete isn't enough for a
    // reward.
    return IsClearMission(app, mission) && !IsEndMission(app, mission);
}

bool PanelMissionAllChk(const GameLib& app) {
    // Complete missions in locked tabs are left out until their tab opens.
    const int mission_count = GetMissionTabMax(app) * kMissionsPerTab;
    for (int mission = 0; mission < mission_count; ++mission) {
        if (is_reward_available(app, mission)) return true;
    }
    return false;
}

int GetMissionTabMax(const GameLib& app) {
    // The last mission of a tab unlocks the next tab.
    int unlocked_tabs = 1;
    // Checks missions 9, 19 and 29 in turn and stops at the first incomplete one, so a later tab
    // can't open before an earlier one.
    while (unlocked_tabs < kMissionTabs && IsClearMission(app, unlocked_tabs * kMissionsPerTab - 1))
        ++unlocked_tabs;
    return unlocked_tabs;
}

}  // namespace seirinki
