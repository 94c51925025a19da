#pragma once

#include <span>
#include <vector>

// Which quests there are to look at, and how many of them are done.

namespace seirinki {
struct GameLib;

inline constexpr int kStoryQuests = 68;  ///< the first quests; all others are by the way

/// `place::quest_states`. The story needs no reward: its quests end as `cleared`.
namespace quest_state {
enum : int { hidden, under_way, cleared, rewarded };
}

enum class QuestList : int { story, sub_quests, last_ones };

/// The quests of a list that have been opened, in the order in which they are shown.
std::vector<int> set_quest_list(const GameLib& app, QuestList list);

/// How many have been opened; or how many are over, with the reward of a sub-quest in hand.
int get_quest_num(const GameLib& app, bool opened, QuestList list);

/// The next quest in progress from the place `cursor` on, or the one before it; the search goes on
/// around the ends. -1 when there is none.
int get_quest_no_end_num(const GameLib& app, std::span<const int> quests, int cursor, bool forward);

}  // namespace seirinki
