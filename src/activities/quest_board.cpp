#include "activities/quest_board.h"

#include <algorithm>
#include <string>
#include <vector>

#include "activities/daily_quests.h"
#include "activities/sub_quests.h"
#include "common/name_slots.h"
#include "common/text.h"
#include "data/texts/quests.h"
#include "party/items.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using Quest::QuestDat;

/// Returns the notices on this town's board, in the order of the quest book.
std::vector<QuestDat> town_notices(const GameLib& app) {
    constexpr bool kSubQuestList = true;
    const int town = get(app, saved::location) - 1;  // as a destination; these count from 0
    std::vector<QuestDat> notices = Quest::GetInfo(app, kSubQuestList);
    std::erase_if(notices, [&](const QuestDat& quest) {
        return !Quest::is_daily(quest.quest_no) &&
               !has_request(app, Quest::sub_quest_id(quest.quest_no) - kFirstSubQuest, town);
    });
    return notices;
}

std::vector<QuestDat>::const_iterator find_current_notice(const GameLib& app,
                                                          const std::vector<QuestDat>& notices) {
    const int quest = get(app, saved::displayed_quest) - 1;  // 0 is stored if there is no notice
    return std::ranges::find_if(notices, [&](const QuestDat& notice) {
        return Quest::sub_quest_id(notice.quest_no) == quest;
    });
}

/// Shows a notice. The first answer takes the reward, and is greyed out until the quest is
/// finished. The second answer shows the next notice, and is greyed out if there is no other
/// notice.
void show_notice(GameLib& app, const QuestDat& quest, bool is_only_notice) {
    set(app, saved::displayed_quest, Quest::sub_quest_id(quest.quest_no) + 1);
    set(app, saved::choice_states[0], quest.quest_status != Quest::cleared);
    set(app, saved::choice_states[1], is_only_notice);
}

/// Gives the reward of a quest and prepares the event's message about it. Returns true if the party
/// has received the reward. The notice then disappears.
bool take_reward(GameLib& app, const QuestDat& quest) {
    constexpr int kRewardTaken = 1, kRewardNotTaken = 2;
    const ItemCount reward = Quest::GetSubItem(quest.quest_no);
    const bool taken = Quest::GetSubReward(app, quest.quest_no) == RewardResult::received;
    app.item_col_idx2 = get_item_icon(reward.item);
    SMINC_SetName(app, std::string(GetItemName(reward.item)) + "×" + full_width(reward.count), 0);
    set(app, saved::visit_result, taken ? kRewardTaken : kRewardNotTaken);
    return taken;
}

void show_no_notice(GameLib& app) { set(app, saved::displayed_quest, 0); }

}  // namespace

void use_board(GameLib& app, BoardAction action) {
    if (action == BoardAction::close) return show_no_notice(app);
    if (action == BoardAction::open) accept_daily_quests(app);
    const std::vector<QuestDat> notices = town_notices(app);
    if (notices.empty()) return show_no_notice(app);
    const auto current = find_current_notice(app, notices);
    if (action == BoardAction::open || current == notices.end())
        return show_notice(app, notices.front(), notices.size() == 1);

    const bool takes_reward = action == BoardAction::take_reward;
    if (takes_reward && !take_reward(app, *current)) return;
    const std::size_t remaining = takes_reward ? notices.size() - 1 : notices.size();
    if (remaining == 0) return show_no_notice(app);
    const auto next = current + 1 == notices.end() ? notices.begin() : current + 1;
    show_notice(app, *next, remaining == 1);
}

std::optional<BoardNotice> current_notice(const GameLib& app) {
    const std::vector<QuestDat> notices = town_notices(app);
    const auto current = find_current_notice(app, notices);
    if (current == notices.end()) return std::nullopt;
    return BoardNotice{*current, static_cast<int>(current - notices.begin()) + 1,
                       static_cast<int>(notices.size())};
}

}  // namespace seirinki
