/*
 * Builds the menu's quest lists from display-order tables and the quest states in the save.
 * `set_quest_list` drops the hidden quests, and `get_quest_num` counts within its result. The
 * cursor search works on a list that the caller passes in, and the index it returns belongs to
 * that list.
 */
#include "party/quest_lists.h"

#include <algorithm>

#include "data/texts/quests.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// These are positions in `quest_narabi_tbl`, not quest numbers. The end is exclusive, so the list
// has entries 97 to 99.
constexpr int kFinalQuestsBegin = 97, kFinalQuestsEnd = 100;

int saved_quest_state(const GameLib& app, int quest) {
    return get(app, saved::quest_states[quest]);
}

std::vector<int> all_quests(QuestList list) {
    const auto& story = QDAT::quest_narabi_tbl;
    const auto& sub_quests = QDAT::sub_quest_narabi_tbl;
    if (list == QuestList::sub_quests) return {sub_quests.begin(), sub_quests.end()};
    if (list == QuestList::story) return {story.begin(), story.begin() + kStoryQuests};
    return {story.begin() + kFinalQuestsBegin, story.begin() + kFinalQuestsEnd};
}

}  // namespace

std::vector<int> set_quest_list(const GameLib& app, QuestList list) {
    std::vector<int> quests = all_quests(list);
    std::erase_if(quests,
                  [&](int quest) { return saved_quest_state(app, quest) == quest_state::hidden; });
    return quests;
}

int get_quest_num(const GameLib& app, bool include_unfinished, QuestList list) {
    const std::vector<int> quests = set_quest_list(app, list);
    if (include_unfinished) return static_cast<int>(quests.size());
    // A sub-quest that is merely `cleared` still awaits its reward and isn't counted.
    const int completed_state =
        list == QuestList::sub_quests ? quest_state::rewarded : quest_state::cleared;
    return static_cast<int>(std::ranges::count_if(
        quests, [&](int quest) { return saved_quest_state(app, quest) == completed_state; }));
}

int get_quest_no_end_num(const GameLib& app, std::span<const int> quests, int cursor,
                         bool forward) {
    const int count = static_cast<int>(quests.size());
    for (int step = 1; step <= count; ++step) {
        const int distance = forward ? step : -step;
        // Adding `count` avoids a negative index: with 5 quests, one step back from 0 gives (0 - 1
        // + 5) % 5 = 4. The last step returns to `cursor` itself, so a sole quest in progress is
        // found again.
        const int index = (cursor + distance + count) % count;  // wraps around
        if (saved_quest_state(app, quests[index]) == quest_state::under_way) return index;
    }
    return -1;
}

}  // namespace seirinki
