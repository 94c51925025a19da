#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "activities/rewards.h"
#include "data/texts/quests.h"
#include "party/quest_lists.h"

namespace seirinki {
struct GameLib;

/// The contents of the quest book, and the rewards of sub-quests. The book has two lists: the story
/// quests, and the sub-quests followed by the daily quests. Row numbers refer to these lists.
namespace Quest {

using namespace quest_state;

struct QuestDat {
    int quest_no = 0;  ///< the quest's row in its list
    int quest_status = hidden;
    std::string quest_no_text;
    std::string quest_text;  ///< number and name, or question marks while the quest is hidden
    std::string quest_name;
    std::array<std::string, 7> quest_setumei;
    /// For story quests: where to go, and what to do.
    std::string quest_place_name, quest_req_name;
    std::string quest_cnt_text;  ///< for sub-quests: how many are still missing
    std::string quest_other_text;

    bool is_visible() const { return quest_status != hidden; }
};

/// Replaces "場所：…" in a quest's text with "目的地：…", because players would think that "場所"
/// is their current location.
std::string format_destination(std::string_view place);

/// What the player has to do in a story quest, and where.
struct StoryTask {
    std::string_view goal, place;
};
/// Returns the task of one step of a story quest, or of the entire quest if there is no step. Texts
/// that the step doesn't have are those of the entire quest.
StoryTask story_task(int quest, std::optional<int> step);

/// Returns the goal of a story quest. While the quest is in progress, this is the next thing to do.
std::string goal_text(const GameLib& app, int quest);

/// Returns where the player has to go to reach the goal returned by `goal_text`: "目的地：…".
std::string destination_text(const GameLib& app, int quest);

/// Return the quest id for a row of the list of sub-quests and daily quests, and whether the row is
/// a daily quest.
int sub_quest_id(int row);
bool is_daily(int row);

/// Returns the rows of a list: the story quests known so far, or all sub-quests and daily quests.
std::vector<QuestDat> GetInfo(const GameLib& app, bool sub_quests);
std::string_view GetTitle(int index);

/// Returns the reward of a sub-quest.
ItemCount GetSubItem(int row);
/// Whether the party has no room for the reward of a sub-quest.
bool SubQuestItemOverChk(const GameLib& app, int row);
bool IsSubQuestClear(const GameLib& app, int row);
/// Gives the reward of a finished sub-quest, and stores it in the list of items just received. If
/// there is no room for the reward, the player can take it later. Returns `no_room` for a quest
/// without an open reward, too.
RewardResult GetSubReward(GameLib& app, int row);

}  // namespace Quest
}  // namespace seirinki
