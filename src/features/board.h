#pragma once

#include <optional>

#include "features/quests.h"

namespace seirinki {
struct GameLib;

// The quest board of a town: what people there ask of the party, and the hunts of the day. Its
// event shows one notice after the other; `quest_board` holds the id of the quest on view plus 1,
// or 0 for none.

/// What the player does at the board; scripts write these numbers.
enum class AtBoard : int { arrive, turn_over, take_reward, leave };
void read_board(GameLib& app, AtBoard what);

struct BoardNotice {
    Quest::QuestDat quest;
    int number = 0, count = 0;  ///< "2 of 5"
};
std::optional<BoardNotice> notice_shown(const GameLib& app);

}  // namespace seirinki
