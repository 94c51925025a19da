#pragma once

#include <span>
#include <vector>

// The lists of quests that the player can look at, and how many of their quests are done.

namespace seirinki {
struct GameLib;

inline constexpr int kStoryQuests = 68;  ///< quests 0 to 67; all others are side quests

/// Values of `place::quest_states`. Quests of the story have no reward and end as `cleared`.
namespace quest_state {
enum : int { hidden, under_way, cleared, rewarded };
}

enum class QuestList : int { story, sub_quests, last_ones };

/// The quests of a list that have been opened, in the order in which they are shown.
std::vector<int> set_quest_list(const GameLib& app, QuestList list);

/// How many quests of a list have been opened, or with `opened` false, how many are over. A
/// sub-quest is over when the player has got its reward.
int get_quest_num(const GameLib& app, bool opened, QuestList list);

/// The place in `quests` of the next quest in progress after the place `cursor`, or with `forward`
/// false of the last one before it. The search wraps around at the ends. -1 when there is none.
int get_quest_no_end_num(const GameLib& app, std::span<const int> quests, int cursor, bool forward);

}  // namespace seirinki
