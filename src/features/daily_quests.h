#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The hunts of the day: so many monsters of a habitat that the party knows, for star stones. They
// hang on every board, are counted by themselves, and each is paid once a day for all saved games.

inline constexpr int kDailyQuests = 3, kFirstDailyId = 160;

struct DailyQuest {
    int status = 0;  ///< `Quest::Status`
    std::string habitat;
    int missing = 0;  ///< monsters
};
DailyQuest daily_quest(const GameLib& app, int number);
/// One hangs on the boards that can still bring something today.
bool has_daily_quests(const GameLib& app);

/// Takes down those of another day; what was reached stays until it is paid.
void renew_daily_quests(GameLib& app);
/// Puts up new ones, as far as enough habitats are known.
void offer_daily_quests(GameLib& app);
/// Who has read them hunts for them, also without the option that accepts them by itself.
void accept_daily_quests(GameLib& app);
/// An enemy was defeated in an encounter area.
void count_for_daily_quests(GameLib& app, int area);
/// The reward was taken.
void SetDailyQuestClear(GameLib& app, int number);

}  // namespace seirinki
