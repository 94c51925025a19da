#pragma once

#include <optional>

#include "features/quests.h"

namespace seirinki {
struct GameLib;

// The board of a town: what people there ask of the party, and the hunts of the day. Its event
// shows one notice after the other, and `quest_board` says which: the quest's id and 1.

/// What the player does in front of it; scripts write these numbers.
enum class AtBoard : int { arrive, turn_over, take_reward, leave };
void read_board(GameLib& app, AtBoard what);

struct BoardNotice {
    Quest::QuestDat quest;
    int number = 0, count = 0;  ///< "2 of 5"
};
std::optional<BoardNotice> notice_shown(const GameLib& app);

}  // namespace seirinki
