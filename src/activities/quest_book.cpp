/*
 * Builds the rows of the quest book from text tables and saved quest states, and pays the rewards
 * of sub-quests. A row number becomes a quest id through an order table, except that rows from
 * `kSubQuests` up are daily quests, whose state comes from `daily_quest` instead of
 * `quest_states`. The rows are copies: after `GetSubReward` has paid, rows fetched earlier still
 * have the old status.
 */
#include "activities/quest_book.h"

#include <algorithm>
#include <optional>

#include "activities/battle_pass.h"
#include "activities/daily_quests.h"
#include "activities/purchase.h"
#include "activities/sub_quests.h"
#include "common/counted_actions.h"
#include "common/text.h"
#include "data/texts/quests.h"
#include "messages/quests.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/quest_lists.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki::Quest {
namespace {

/// Returns the text that shows how many monsters or items a quest still requires: "達成まであと３".
/// The text is empty for quests that don't count anything.
std::string remaining_text(const GameLib& app, int quest, int status) {
    const auto goal = std::ranges::find(QDAT::sub_quest_mon_cnt, quest, &QuestCount::quest);
    if (goal == QDAT::sub_quest_mon_cnt.end()) return "";
    // Items are counted as the party holds them now, so the remaining number grows again if some
    // are used up. Defeated monsters have a counter in the save.
    const int current_count = goal->counts_items ? item_get(app, goal->target)
                                                 : get(app, saved::save16(goal->defeat_variable));
    // Past `under_way` the text says 0, whatever the party still holds. With a goal of 5 and a
    // count of 7, `max` gives 0 instead of -2.
    const int remaining = status > under_way ? 0 : std::max(0, goal->count - current_count);
    return "達成まであと" + full_width(remaining);
}

QuestDat create_quest_row(const GameLib& app, int row, int quest, std::string_view list,
                          int number) {
    QuestDat dat;
    dat.quest_no = row;
    dat.quest_status = get(app, saved::quest_states[quest]);
    dat.quest_no_text = std::string(list) + full_width(number);
    dat.quest_name = get_pname_chg(app, QDAT::quest_name_tbl[quest]);
    // Only `quest_text` masks a hidden quest. `quest_name` has the real name even then, so check
    // `is_visible` before showing it.
    dat.quest_text =
        dat.quest_no_text + "." + (dat.is_visible() ? dat.quest_name : "？？？？？？？？");
    return dat;
}

StoryTask current_task(const GameLib& app, int quest) {
    // There is one guide step for all story quests, so it only applies to a quest that is under
    // way. Others get the text of the entire quest.
    if (get(app, saved::quest_states[quest]) != under_way) return story_task(quest, std::nullopt);
    return story_task(quest, get(app, saved::guide_step));
}

/// Returns the number of a daily quest, 0 to 2.
int daily_number(int row) { return row - kSubQuests; }

QuestDat story_row(const GameLib& app, int row) {
    const int quest = QDAT::quest_narabi_tbl[row];
    const StoryQuest text = QDAT::quest_setumei_tbl[quest];
    // The number shown is the quest id + 1, while `sub_row` shows the row + 1. Changing the order
    // table therefore doesn't renumber story quests.
    QuestDat dat = create_quest_row(app, row, quest, "ストーリー", quest + 1);
    for (std::size_t i = 0; i < dat.quest_setumei.size(); ++i) {
        dat.quest_setumei[i] = get_pname_chg(app, text.story[i]);
    }
    dat.quest_place_name = destination_text(app, quest);
    dat.quest_req_name = goal_text(app, quest);
    return dat;
}

QuestDat sub_row(const GameLib& app, int row) {
    const int quest = sub_quest_id(row);
    const SubQuestText text = QDAT::sub_quest_setumei_tbl[quest - kFirstSubQuest];
    QuestDat dat = create_quest_row(app, row, quest, "クエスト", row + 1);
    dat.quest_setumei[0] = "依頼人：" + get_pname_chg(app, text.client);
    dat.quest_setumei[1] = "場　所：" + get_pname_chg(app, text.place);
    // Client and place take the first two of the seven lines, so a request can have at most five.
    for (std::size_t i = 0; i < text.request.size(); ++i) {
        dat.quest_setumei[i + 2] = get_pname_chg(app, text.request[i]);
    }
    if (!text.reward.empty()) dat.quest_other_text = "：" + get_pname_chg(app, text.reward);
    if (dat.is_visible()) dat.quest_cnt_text = remaining_text(app, quest, dat.quest_status);
    return dat;
}

QuestDat daily_row(const GameLib& app, int number) {
    const DailyQuest quest = daily_quest(app, number);
    QuestDat dat;
    dat.quest_no = kSubQuests + number;
    dat.quest_status = quest.status;
    dat.quest_no_text = "本日の依頼" + full_width(number + 1);
    dat.quest_name = quest.habitat + "の魔物討伐";
    dat.quest_text = dat.quest_no_text + "." + quest.habitat;
    dat.quest_setumei = {"依頼人：町の掲示板", "場　所：" + quest.habitat,
                         message::hunt_at(quest.habitat), message::any_board_pays};
    const ItemCount reward = GetSubItem(dat.quest_no);
    dat.quest_other_text =
        "：" + std::string(GetItemName(reward.item)) + "×" + full_width(reward.count);
    const int remaining = quest.status == under_way ? quest.remaining : 0;
    dat.quest_cnt_text = "達成まであと" + full_width(remaining);
    return dat;
}

}  // namespace

StoryTask story_task(int quest, std::optional<int> step) {
    const StoryQuest entire = QDAT::quest_setumei_tbl[quest];
    const Hint hint = step ? QDAT::siorData[*step] : Hint{};
    return {.goal = hint.goal.empty() ? entire.goal : hint.goal,
            .place = hint.place.empty() ? entire.place : hint.place};
}

std::string goal_text(const GameLib& app, int quest) {
    return get_pname_chg(app, current_task(app, quest).goal);
}

std::string destination_text(const GameLib& app, int quest) {
    return format_destination(get_pname_chg(app, current_task(app, quest).place));
}

std::string format_destination(std::string_view place) {
    constexpr std::string_view kPlacePrefix = "場所：";
    // `size` and `remove_prefix` both count bytes, so the multi-byte characters are removed whole.
    // A place without the prefix is kept as it is.
    if (place.starts_with(kPlacePrefix)) place.remove_prefix(kPlacePrefix.size());
    return "目的地：" + std::string(place);
}

int sub_quest_id(int row) {
    return is_daily(row) ? kFirstDailyQuest + daily_number(row) : QDAT::sub_quest_narabi_tbl[row];
}

bool is_daily(int row) { return row >= kSubQuests; }

std::vector<QuestDat> GetInfo(const GameLib& app, bool sub_quests) {
    std::vector<QuestDat> rows;
    if (sub_quests) {
        for (int i = 0; i < kSubQuests; ++i) rows.push_back(sub_row(app, i));
        // A hidden daily quest is left out, but the others keep their numbers. If only number 1 is
        // hidden, number 2 is at index `kSubQuests` + 1 but has `quest_no` `kSubQuests` + 2. Pass
        // `quest_no`, not the index, to the functions that take a row.
        for (int i = 0; i < kDailyQuests; ++i)
            if (daily_quest(app, i).status != hidden) rows.push_back(daily_row(app, i));
        return rows;
    }
    for (int i = 0; i < kStoryQuests; ++i) {
        QuestDat dat = story_row(app, i);
        // The first hidden quest ends the list, even if a later one is visible. Row 0 stays in the
        // list while hidden, with question marks as its text.
        if (i > 0 && !dat.is_visible()) break;
        rows.push_back(std::move(dat));
    }
    return rows;
}

std::string_view GetTitle(int index) { return index == 0 ? "ストーリー" : "クエスト"; }

ItemCount GetSubItem(int row) {
    // The table's rows for sub-quests are followed by unused rows, and then by the rows for daily
    // quests.
    constexpr int kItemReward = 2, kFirstDailyReward = 33;
    // For daily quests, only the count comes from the table; the item is always star stones.
    if (is_daily(row)) {
        const QuestReward reward = QDAT::sub_quest_item_tbl[kFirstDailyReward + daily_number(row)];
        return {item_id::star_stones, reward.count};
    }
    const QuestReward reward = QDAT::sub_quest_item_tbl[sub_quest_id(row) - kFirstSubQuest];
    // `item_or_gold` depends on the kind. With 40 in it and a count of 3, an item reward is three
    // of item 40, and another kind is 40 gold.
    if (reward.kind == kItemReward) return {reward.item_or_gold, reward.count};
    return {item_id::gold, reward.item_or_gold};
}

bool SubQuestItemOverChk(const GameLib& app, int row) {
    return !has_room_for(app, GetSubItem(row));
}

bool IsSubQuestClear(const GameLib& app, int row) {
    if (is_daily(row)) return daily_quest(app, daily_number(row)).status == cleared;
    return get(app, saved::quest_states[sub_quest_id(row)]) == cleared;
}

RewardResult GetSubReward(GameLib& app, int row) {
    const ItemCount reward = GetSubItem(row);
    // Only `cleared` passes. A sub-quest becomes `rewarded` below, so a second call ends here and
    // pays nothing.
    if (!IsSubQuestClear(app, row) || !has_room_for(app, reward)) return RewardResult::no_room;
    std::optional<Transaction> transaction;
    if (is_daily(row)) {
        // This has to come before the first change, because the constructor copies the records
        // that a failed `commit` puts back. Sub-quests have no transaction, so nothing is
        // committed for them here.
        transaction.emplace(app);  // star stones are stored outside the save
        SetDailyQuestClear(app, daily_number(row));
        BtlPassCounterAdd(app, pass_points::daily_quest);
    } else {
        set(app, saved::quest_states[sub_quest_id(row)], rewarded);
        BtlPassCounterAdd(app, pass_points::sub_quest);
    }
    give_reward(app, reward);
    count_action(app, CountedAction::completed_request);
    // The points, the reward and the counted action all come before `commit`, so that they are
    // stored together with the quest's new state.
    if (transaction && !transaction->commit()) return RewardResult::not_stored;
    // This follows `give_reward` because it looks up the bag positions of gear that must already
    // be there. After a failed `commit` it is skipped, and the previous list remains.
    set_obtained_items(app, {reward});
    return RewardResult::received;
}

}  // namespace seirinki::Quest
