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

/// What the quest book shows, and what sub-quests pay. The book has two lists: the story and the
/// sub-quests, below which the hunts of the day stand; rows count in their order.
namespace Quest {

using namespace quest_state;

struct QuestDat {
    int quest_no = 0;  ///< its row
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

/// A quest's "場所：…", which would be read as where one stands, as "目的地：…".
std::string destination(std::string_view place);

/// What a step of the story says of its quest, else what holds for all of the quest.
std::string_view at_step(int step, FixedText Hint::* text, std::string_view whole);

/// What a quest of the story asks for: while it runs, the next thing to do.
std::string goal_of(const GameLib& app, int quest);

/// "目的地：…", where that is.
std::string place_of(const GameLib& app, int quest);

/// Of a row of the second list.
int id_of(int row);
bool is_daily(int row);

/// The story as far as it is known, or all sub-quests and the hunts of the day.
std::vector<QuestDat> GetInfo(const GameLib& app, bool sub_quests);
std::string_view GetTitle(int index);

/// What a sub-quest pays.
ItemCount GetSubItem(int row);
/// Whether the party has no room for it.
bool SubQuestItemOverChk(const GameLib& app, int row);
bool IsSubQuestClear(const GameLib& app, int row);
/// Pays for a cleared sub-quest; what doesn't fit stays. The reward also becomes the list of things
/// just obtained.
Received GetSubReward(GameLib& app, int row);

}  // namespace Quest
}  // namespace seirinki
