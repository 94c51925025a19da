#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The hunts of the day: the party defeats a number of monsters in a habitat that it knows, and gets
// star stones. Every quest board shows the hunts, and their monsters are counted automatically.
// Each hunt pays once a day for all saved games together.

inline constexpr int kDailyQuests = 3, kFirstDailyId = 160;

struct DailyQuest {
    int status = 0;  ///< `Quest::Status`
    std::string habitat;
    int missing = 0;  ///< monsters
};
DailyQuest daily_quest(const GameLib& app, int number);
/// Whether the boards have a hunt that can still be paid today.
bool has_daily_quests(const GameLib& app);

/// On a new day, replaces the hunts of the last one. A hunt that is done stays until its reward is
/// taken.
void renew_daily_quests(GameLib& app);
/// Offers a new hunt in each free place, as far as the party knows enough habitats.
void offer_daily_quests(GameLib& app);
/// Accepts the hunts because the player has read them on a board. With the option that accepts
/// hunts automatically, they run without this.
void accept_daily_quests(GameLib& app);
/// Counts an enemy that was defeated in an encounter area.
void count_for_daily_quests(GameLib& app, int area);
/// Marks a hunt as paid.
void SetDailyQuestClear(GameLib& app, int number);

}  // namespace seirinki
