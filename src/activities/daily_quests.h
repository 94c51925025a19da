#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The daily quests: the party defeats a number of monsters in a habitat that it knows, and receives
// star stones. Every quest board shows the daily quests, and defeated monsters are counted
// automatically. Each quest gives its reward only once per day across all saves.

inline constexpr int kDailyQuests = 3, kFirstDailyQuest = 160;

struct DailyQuest {
    int status = 0;  ///< `Quest::Status`
    std::string habitat;
    int remaining = 0;  ///< number of monsters still to defeat
};
DailyQuest daily_quest(const GameLib& app, int index);
/// Whether the quest boards show a daily quest that can still give a reward today.
bool has_unfinished_daily_quests(const GameLib& app);

/// Replaces the previous daily quests on a new day. A finished quest stays until its reward is
/// taken.
void renew_daily_quests(GameLib& app);
/// Fills each empty slot with a new daily quest: to defeat monsters in the surroundings of a town.
/// A slot stays empty if the player hasn't met monsters around enough towns yet. Also starts the
/// quests that have been accepted.
void update_daily_quests(GameLib& app);
/// Accepts the daily quests, because the player has read them on a board. Not needed if the option
/// to accept them automatically is on.
void accept_daily_quests(GameLib& app);
/// Counts an enemy that was defeated in this encounter area.
void count_daily_quest_defeat(GameLib& app, int area);
/// Marks the reward of a daily quest as received.
void SetDailyQuestClear(GameLib& app, int index);

}  // namespace seirinki
