#pragma once

// Panel missions: forty goals in four tabs of ten. The tenth mission of each tab is to complete the
// other nine, and unlocks the next tab.

namespace seirinki {
struct GameLib;

/// The numbers of missions whose progress is counted.
namespace mission {
inline constexpr int options = 0, help = 1, tactics = 2, roulette = 3, shopping = 4,
                     energy_skills = 5;
inline constexpr int break_skills_3 = 6, pot = 7, ring_exchange = 8;
inline constexpr int sub_quests_3 = 10, formations_3 = 11, break_skills_10 = 12, enemies_150 = 13;
inline constexpr int boxes_30 = 14, monsters_35 = 15, elements_10 = 16, compound_1 = 17,
                     arena_1 = 18;
inline constexpr int sub_quests_8 = 20, formations_10 = 21, break_skills_45 = 22, enemies_400 = 23;
inline constexpr int boxes_75 = 24, monsters_90 = 25, elements_35 = 26, compound_4 = 27,
                     arena_2 = 28;
inline constexpr int sub_quests_15 = 30, formations_25 = 31, break_skills_120 = 32,
                     enemies_1000 = 33;
inline constexpr int boxes_150 = 34, elements_60 = 35, compound_8 = 36, defeated_variants = 37,
                     arena_3 = 38;
}  // namespace mission

inline constexpr int kMissionsPerTab = 10;

/// Starts counting the party's actions that are progress for missions.
void missions_init();

/// Adds to the counter of a mission, unless the mission is complete and can't be repeated.
void PanelMissionCounterAdd(GameLib& app, int mission, int amount);

bool IsClearMission(const GameLib& app, int mission);
/// Returns how often the reward of a mission has been taken. Rewards that can be taken only once
/// across all saves are counted for all saves together.
int GetMissionClearCount(const GameLib& app, int mission);
/// Whether all rewards of a mission have been taken.
bool IsEndMission(const GameLib& app, int mission);
bool is_reward_available(const GameLib& app, int mission);
/// Whether an unlocked tab has an available reward.
bool PanelMissionAllChk(const GameLib& app);
/// Returns the number of unlocked tabs, 1 to 4.
int GetMissionTabMax(const GameLib& app);

}  // namespace seirinki
