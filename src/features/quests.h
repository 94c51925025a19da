#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "data/texts/quests.h"
#include "features/rewards.h"
#include "party/quest_lists.h"

namespace seirinki {
struct GameLib;

/// What the quest book shows, and what sub-quests pay. The book has two lists: the quests of the
/// story, and the sub-quests with the hunts of the day below them. Rows are counted in this order.
namespace Quest {

using namespace quest_state;

struct QuestDat {
    int quest_no = 0;  ///< its row in the list
    int quest_status = hidden;
    std::string quest_no_text;
    std::string quest_text;  ///< number and name; question marks while it is hidden
    std::string quest_name;
    std::array<std::string, 7> quest_setumei;
    std::string quest_place_name, quest_req_name;  ///< of the story: where, and what to do
    std::string quest_cnt_text;                    ///< of sub-quests: how many are missing
    std::string quest_other_text;

    bool open() const { return quest_status != hidden; }
};

/// Writes a quest's "場所：…" as "目的地：…": players would take the first for the place where they
/// are.
std::string destination(std::string_view place);

/// A quest's text for one step of the story, or `whole`, the text for the entire quest, when the
/// step has none.
std::string_view at_step(int step, FixedText Hint::* text, std::string_view whole);

/// What a quest of the story asks for; while it runs, the next thing to do.
std::string goal_of(const GameLib& app, int quest);

/// The place where to do that: "目的地：…".
std::string place_of(const GameLib& app, int quest);

/// The quest id of a row of the second list, and whether the row is a hunt of the day.
int id_of(int row);
bool is_daily(int row);

/// The rows of a list: the story as far as it is known, or all sub-quests and the hunts of the day.
std::vector<QuestDat> GetInfo(const GameLib& app, bool sub_quests);
std::string_view GetTitle(int index);

/// What a sub-quest pays.
ItemCount GetSubItem(int row);
/// Whether the party has no room for what a sub-quest pays.
bool SubQuestItemOverChk(const GameLib& app, int row);
bool IsSubQuestClear(const GameLib& app, int row);
/// Gives the reward of a finished sub-quest, and makes it the list of things just obtained. When
/// the reward doesn't fit, the player can take it later.
Received GetSubReward(GameLib& app, int row);

}  // namespace Quest
}  // namespace seirinki
