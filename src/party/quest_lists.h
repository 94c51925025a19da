#pragma once

#include <span>
#include <vector>

// The quest lists in the menu, and the number of completed quests in each.

namespace seirinki {
struct GameLib;

inline constexpr int kStoryQuests = 68;  ///< quests 0 to 67; all others are side quests

/// Values of `saved::quest_states`. Story quests have no reward, so `cleared` is their last state.
namespace quest_state {
enum : int { hidden, under_way, cleared, rewarded };
}

enum class QuestList : int { story, sub_quests, final_quests };

/// Returns the quests of a list that aren't hidden, in display order.
std::vector<int> set_quest_list(const GameLib& app, QuestList list);

/// Returns how many quests of a list aren't hidden, or how many are completed if
/// `include_unfinished` is false. A sub-quest is completed when the player has received its reward.
int get_quest_num(const GameLib& app, bool include_unfinished, QuestList list);

/// Returns the index in `quests` of the next quest in progress after index `cursor`, or of the
/// previous one if `forward` is false. The search wraps around. Returns -1 if there is none.
int get_quest_no_end_num(const GameLib& app, std::span<const int> quests, int cursor, bool forward);

}  // namespace seirinki
