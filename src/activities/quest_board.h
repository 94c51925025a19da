#pragma once

#include <optional>

#include "activities/quest_book.h"

namespace seirinki {
struct GameLib;

// The quest board of a town. It has notices for the requests of the people there and for the daily
// quests. The board's event shows one notice at a time. `displayed_quest` is the id + 1 of the
// quest that is shown, or 0 if there is none.

/// What the player does at the board. Scripts use these numbers.
enum class BoardAction : int { open, next_notice, take_reward, close };
void use_board(GameLib& app, BoardAction action);

struct BoardNotice {
    Quest::QuestDat quest;
    int position = 0, count = 0;  ///< position among all notices, as in "2 of 5"
};
std::optional<BoardNotice> current_notice(const GameLib& app);

}  // namespace seirinki
