/*
 * Builds the rows of the quest book and pays for finished sub-quests. A row number goes through an
 * order table to a quest id, which finds the state in the save and the texts; the texts and
 * rewards of sub-quests are indexed by the id minus `kFirstSubQuest`. Paying relies on the same
 * state: a cleared sub-quest gives its reward, becomes rewarded and counts for three missions.
 */
#include "features/quests.h"

#include <algorithm>

#include "common/text.h"
#include "data/texts/quests.h"
#include "features/missions.h"
#include "features/rewards.h"
#include "party/items.h"
#include "party/names.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstSubQuest = 69, kSubQuests = 29, kStoryQuests = 68;

}  // namespace

namespace Quest {
namespace {

int sub_quest(int row) { return QDAT::sub_quest_narabi_tbl[row]; }

/// "達成まであと３", for quests that count something.
std::string missing_text(const GameLib& app, int quest, int status) {
    // Quests without an entry in this table count nothing and get an empty text.
    const auto goal = std::ranges::find(QDAT::sub_quest_mon_cnt, quest, &QuestCount::quest);
    if (goal == QDAT::sub_quest_mon_cnt.end()) return "";
    const int done = goal->things ? get_have_item_num(app, goal->target, true)
                                  : get(app, place::save16(goal->defeats));
    // Past `under_way` the number stays 0, even if the party holds fewer of the things by then. A
    // running quest with a goal of 5 and 2 done shows ３.
    const int missing = status > under_way ? 0 : std::max(0, goal->count - done);
    return "達成まであと" + full_width(missing);
}

// `quest_name` holds the real name even while the quest is hidden; only `quest_text` masks it.
QuestDat begin_row(const GameLib& app, int row, int quest, std::string_view list, int number) {
    QuestDat dat;
    dat.quest_no = row;
    dat.quest_status = get(app, place::quest_states[quest]);
    dat.quest_no_text = std::string(list) + full_width(number);
    dat.quest_name = get_pname_chg(app, QDAT::quest_name_tbl[quest]);
    dat.quest_text = dat.quest_no_text + "." + (dat.open() ? dat.quest_name : "？？？？？？？？");
    return dat;
}

QuestDat story_row(const GameLib& app, int row) {
    const int quest = QDAT::quest_narabi_tbl[row];
    const StoryQuest text = QDAT::quest_setumei_tbl[quest];
    QuestDat dat = begin_row(app, row, quest, "ストーリー", quest + 1);
    for (std::size_t i = 0; i < dat.quest_setumei.size(); ++i) {
        dat.quest_setumei[i] = get_pname_chg(app, text.story[i]);
    }
    dat.quest_place_name = get_pname_chg(app, text.place);
    dat.quest_req_name = get_pname_chg(app, text.goal);
    return dat;
}

QuestDat sub_row(const GameLib& app, int row) {
    const int quest = sub_quest(row);
    const SubQuestText text = QDAT::sub_quest_setumei_tbl[quest - kFirstSubQuest];
    QuestDat dat = begin_row(app, row, quest, "クエスト", row + 1);
    dat.quest_setumei[0] = "依頼人：" + get_pname_chg(app, text.client);
    dat.quest_setumei[1] = "場　所：" + get_pname_chg(app, text.place);
    for (std::size_t i = 0; i < text.request.size(); ++i) {
        // The client and the place take the first two of the seven lines, so a request may have at
        // most five.
        dat.quest_setumei[i + 2] = get_pname_chg(app, text.request[i]);
    }
    if (!text.reward.empty()) dat.quest_other_text = "：" + get_pname_chg(app, text.reward);
    if (dat.open()) dat.quest_cnt_text = missing_text(app, quest, dat.quest_status);
    return dat;
}

}  // namespace

std::vector<QuestDat> GetInfo(const GameLib& app, bool sub_quests) {
    std::vector<QuestDat> rows;
    if (sub_quests) {
        for (int i = 0; i < QDAT::sub_quest_narabi_tbl.size(); ++i) rows.push_back(sub_row(app, i));
        return rows;
    }
    for (int i = 0; i < kStoryQuests; ++i) {
        QuestDat dat = story_row(app, i);
        // The first row stays even while it is hidden, so the story list is never empty.
        if (i > 0 && !dat.open()) break;
        rows.push_back(std::move(dat));
    }
    return rows;
}

std::string_view GetTitle(int index) { return index == 0 ? "ストーリー" : "クエスト"; }

ItemCount GetSubItem(int row) {
    constexpr int kThings = 2;
    const QuestReward reward = QDAT::sub_quest_item_tbl[sub_quest(row) - kFirstSubQuest];
    // For other kinds, `value` is the amount of gold and `count` is ignored.
    if (reward.kind == kThings) return {reward.value, reward.count};
    return {kGoldItem, reward.value};
}

bool SubQuestItemOverChk(const GameLib& app, int row) { return !has_room(app, GetSubItem(row)); }

// With `all`, payment begins at `row` and runs to the end of the list, so the whole list needs row
// 0.
std::vector<ItemCount> GetSubReward(GameLib& app, int row, bool all) {
    std::vector<ItemCount> paid;
    const int end = all ? QDAT::sub_quest_narabi_tbl.size() : row + 1;
    for (; row < end; ++row) {
        const Place status = place::quest_states[sub_quest(row)];
        const ItemCount reward = GetSubItem(row);
        // Room is checked right before each reward is given, so the earlier ones of this call are
        // counted. A reward that doesn't fit leaves its quest cleared, to be paid by a later call.
        if (get(app, status) != cleared || !has_room(app, reward)) continue;
        give(app, reward);
        paid.push_back(reward);
        set(app, status, rewarded);
        for (const int mission :
             {mission::sub_quests_3, mission::sub_quests_8, mission::sub_quests_15}) {
            PanelMissionCounterAdd(app, mission, 1);
        }
    }
    list_obtained(app, paid);
    return paid;
}

}  // namespace Quest
}  // namespace seirinki
