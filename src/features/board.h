#pragma once

#include <optional>

#include "features/quests.h"

namespace seirinki {
struct GameLib;

// The quest board of a town. It has notices for the requests of the people there and for the daily
// quests. The board's event shows one notice at a time. `quest_board` is the id + 1 of the quest
// that is shown, or 0 if there is none.

/// What the player does at the board. Scripts use these numbers.
enum class AtBoard : int { arrive, turn_over, take_reward, leave };
void read_board(GameLib& app, AtBoard what);

struct BoardNotice {
    Quest::QuestDat quest;
    int number = 0, count = 0;  ///< position among all notices, as in "2 of 5"
};
std::optional<BoardNotice> notice_shown(const GameLib& app);

}  // namespace seirinki
