#include "features/board.h"

#include <algorithm>
#include <string>
#include <vector>

#include "common/name_slots.h"
#include "common/text.h"
#include "data/texts/quests.h"
#include "features/daily_quests.h"
#include "features/sub_quests.h"
#include "party/items.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using Quest::QuestDat;

/// Returns the notices on this town's board, in the order of the quest book.
std::vector<QuestDat> notices(const GameLib& app) {
    const int town = get(app, place::place_name) - 1;
    std::vector<QuestDat> here = Quest::GetInfo(app, true);
    std::erase_if(here, [&](const QuestDat& quest) {
        return !Quest::is_daily(quest.quest_no) &&
               !has_request(app, Quest::id_of(quest.quest_no) - kFirstSubQuest, town);
    });
    return here;
}

std::vector<QuestDat>::const_iterator shown(const GameLib& app, const std::vector<QuestDat>& all) {
    const int quest = get(app, place::quest_board) - 1;
    return std::ranges::find_if(
        all, [&](const QuestDat& one) { return Quest::id_of(one.quest_no) == quest; });
}

/// Shows a notice. The first answer takes the reward, and is greyed out until the quest is
/// finished. The second answer shows the next notice, and is greyed out if there is no other
/// notice.
void show(GameLib& app, const QuestDat& quest, bool alone) {
    set(app, place::quest_board, Quest::id_of(quest.quest_no) + 1);
    set(app, place::choice_marks[0], quest.quest_status != Quest::cleared);
    set(app, place::choice_marks[1], alone);
}

/// Gives the reward of a quest and prepares the event's message about it. Returns true if the party
/// has received the reward. The notice then disappears.
bool take_reward(GameLib& app, const QuestDat& quest) {
    constexpr int kTaken = 1, kLeft = 2;
    const ItemCount reward = Quest::GetSubItem(quest.quest_no);
    const bool taken = Quest::GetSubReward(app, quest.quest_no) == Received::taken;
    app.item_col_idx2 = get_item_icon(reward.item);
    SMINC_SetName(app, std::string(GetItemName(reward.item)) + "×" + full_width(reward.count), 0);
    set(app, place::came_of_visit, taken ? kTaken : kLeft);
    return taken;
}

}  // namespace

void read_board(GameLib& app, AtBoard what) {
    if (what == AtBoard::leave) return set(app, place::quest_board, 0);
    if (what == AtBoard::arrive) accept_daily_quests(app);
    const std::vector<QuestDat> all = notices(app);
    const auto now = shown(app, all);
    if (all.empty()) return set(app, place::quest_board, 0);
    if (what == AtBoard::arrive || now == all.end())
        return show(app, all.front(), all.size() == 1);
    if (what == AtBoard::take_reward) {
        if (!take_reward(app, *now)) return;
        if (all.size() == 1) return set(app, place::quest_board, 0);
    }
    const std::size_t left = all.size() - (what == AtBoard::take_reward);
    show(app, now + 1 == all.end() ? all.front() : *(now + 1), left == 1);
}

std::optional<BoardNotice> notice_shown(const GameLib& app) {
    const std::vector<QuestDat> all = notices(app);
    const auto now = shown(app, all);
    if (now == all.end()) return std::nullopt;
    return BoardNotice{*now, static_cast<int>(now - all.begin()) + 1, static_cast<int>(all.size())};
}

}  // namespace seirinki
