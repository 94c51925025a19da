/*
 * Tracks progress towards the goals of sub-quests and decides when a quest can be reported or
 * offered. Defeated enemies are added to saved counters, while items are looked up at the moment
 * of the check. A check that finds a reached goal sets a due flag in the save; a later call turns
 * this flag into a map event, queues the notices and marks the goals as done. Apart from these
 * goals, a table of minimum values decides whether a quest is complete, and story conditions and
 * warp locks decide whether its client shows a request.
 */
#include "activities/sub_quests.h"

#include <algorithm>
#include <string>

#include "activities/daily_quests.h"
#include "activities/monster_book.h"
#include "activities/quest_book.h"
#include "common/notify.h"
#include "data/engine/map_rules.h"
#include "data/texts/quests.h"
#include "field/map/encounters.h"
#include "messages/quests.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/story_points.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Both states keep a goal under check, but defeats are counted in state 1 alone. In state 4, the
// counter stands still while items and the event are still examined.
constexpr int kAccepted = 1, kAlsoActive = 4;
constexpr int kQuestEvent = 3;

bool is_goal_active(const GameLib& app, const QuestCount& goal) {
    const int state = get(app, saved::save_byte(goal.state));
    return state == kAccepted || state == kAlsoActive;
}

/// Whether a quest has all its items or defeated monsters, and its event hasn't run yet.
bool is_goal_newly_reached(const GameLib& app, const QuestCount& goal) {
    // A negative `done_flag` means that the goal has no event, so it can't be newly reached. A
    // nonzero byte means that its notice was already queued.
    if (goal.done_flag < 0 || get(app, saved::save_byte(goal.done_flag)) != 0) return false;
    // Item goals have no saved counter. They compare the current stock, so a goal that was reached
    // can become open again if the party loses items before the event.
    const int count = goal.counts_items ? get_have_item_num(app, goal.target)
                                        : get(app, saved::save16(goal.defeat_variable));
    return count >= goal.count;
}

/// Returns the number of finished sub-quests.
int get_quest_clear_num(const GameLib& app) {
    constexpr int kFinishedStep = 99;
    int count = 0;
    // Each comparison adds 0 or 1: chains at steps 99, 40 and 100 give 2.
    for (int i = 0; i < kSubQuests; ++i)
        count += get(app, saved::sub_quest_chain_progress[i]) >= kFinishedStep;
    return count;
}

// Reduces every type of condition to one number, so that `SubQuestClearCheck` can test them all
// with the same "at least" comparison. `index` matters just for the types that read it here.
int condition_value(const GameLib& app, const QuestCondition& condition) {
    // Result for a type without a case. It fails against any `min_value` above -9999.
    constexpr int kNeverMet = -9999;
    switch (condition.type) {
        case QuestCondition::saved_byte:
            return get(app, saved::save_byte(condition.index));
        case QuestCondition::saved_short:
            return get(app, saved::save16(condition.index));
        case QuestCondition::item_count:
            return item_get(app, condition.index);
        case QuestCondition::gold:
            return get(app, saved::gold);
        case QuestCondition::energy_elements:
            return get(app, saved::energy_elements);
        case QuestCondition::character_level:
            return get(app, saved::level_index[condition.index]);
        case QuestCondition::met_monsters:
            return GetZukanNum(app);
        case QuestCondition::weapon_level:
            return get(app, saved::max_weapon_level);
        case QuestCondition::finished_sub_quests:
            return get_quest_clear_num(app);
        case QuestCondition::quest_total:
            return get(app, saved::quest_total);
        case QuestCondition::story_flag:
            return get(app, saved::story_flags[condition.index]);
        default:
            return kNeverMet;
    }
}

/// Tells the player that all monsters of a quest are defeated, or that all its items are found.
/// Does this once per quest.
void notify_reached_goals(GameLib& app) {
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        if (!is_goal_active(app, goal) || !is_goal_newly_reached(app, goal)) continue;
        const std::string item_name(goal.counts_items ? GetItemName(goal.target) : "");
        // The result becomes the done flag. If the request returns false, the flag stays 0 and a
        // later `sub_quest_event_chk` can find the goal again.
        const bool queued =
            goal.counts_items
                ? story_notify_req(app, message::all_was_found, message::bring_to_client(item_name))
                : story_notify_req(app, message::all_were_defeated, message::tell_client);
        set(app, saved::save_byte(goal.done_flag), queued);
    }
}

bool is_condition_met(const GameLib& app, const CommandData& condition) {
    switch (condition.Command) {
        case CommandData::at_least:
            return get(app, saved::save16(condition.WorkNum)) >= condition.WorkDat;
        case CommandData::equal:
            return get(app, saved::save16(condition.WorkNum)) == condition.WorkDat;
        case CommandData::at_most:
            return get(app, saved::save16(condition.WorkNum)) <= condition.WorkDat;
        case CommandData::no_flag:
            return get(app, saved::save_byte(condition.WorkNum)) == 0;
        case CommandData::flag:
            return get(app, saved::save_byte(condition.WorkNum)) != 0;
        case CommandData::has_items:
            return get_have_item_num(app, condition.WorkNum) >= condition.WorkDat;
        // Here the three numbers form a story period, and the condition holds while the story is
        // not in it.
        case CommandData::outside:
            return !is_in_story_period(app,
                                       {condition.WorkNum, condition.WorkDat, condition.end_value});
        // A command without a case passes, so that it doesn't block `has_request`, which tests the
        // whole table and not just its first entry.
        default:
            return true;
    }
}

// Converts a sub-quest number to its row in the quest book by searching for the quest id: number 5
// looks for id 74. Returns -1 if the book's order table doesn't contain it.
int quest_book_row(int number) {
    const auto& rows = QDAT::sub_quest_narabi_tbl;
    const auto row = std::ranges::find(rows, number + kFirstSubQuest);
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

}  // namespace

void sub_quest_count_up(GameLib& app, int battler) {
    // A battler below `btl_ply_max` gives a negative difference, which the cast turns into a huge
    // number. The single comparison with the size below therefore rejects it too.
    const auto slot = static_cast<std::size_t>(battler - app.btl_ply_max);
    const int area = battle_encounter_area(app);
    // Without an encounter area, the defeat counts for neither daily quests nor sub-quests.
    if (area < 0 || slot >= app.btl_emy_no.size()) return;
    const int enemy = app.btl_emy_no[slot];
    count_daily_quest_defeat(app, area);
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        if (goal.counts_items || get(app, saved::save_byte(goal.state)) != kAccepted) continue;
        const SavedValue count = saved::save16(goal.defeat_variable);
        // The counter stops at the required number, so further defeats can't push it higher. The
        // loop goes on after a match because several quests may want the same enemy.
        if (enemy == goal.target && get(app, count) < goal.count) add(app, count, 1);
    }
}

bool is_needed_for_quest(const GameLib& app, int item) {
    return std::ranges::any_of(QDAT::sub_quest_mon_cnt, [&](const QuestCount& goal) {
        return goal.counts_items && goal.target == item && is_goal_active(app, goal);
    });
}

void sub_quest_event_chk(GameLib& app, bool after_battle, bool has_dropped_items) {
    update_daily_quests(app);  // the player may have learned about a new habitat
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        const bool was_in_battle = std::ranges::count(app.now_monster_group_tbl, goal.target) > 0;
        // Skips goals that can't have changed. With `after_battle` false and no dropped items,
        // defeat goals are still checked but item goals are not.
        const bool can_have_changed =
            goal.counts_items ? has_dropped_items : !after_battle || was_in_battle;
        if (!can_have_changed || !is_goal_active(app, goal) || !is_goal_newly_reached(app, goal))
            continue;
        set(app, saved::sub_quest_event_due, 1);
        // One flag is enough for several goals, because `notify_reached_goals` goes through the
        // whole list again when the event starts.
        return;
    }
}

bool sub_quest_event_set(GameLib& app) {
    if (get(app, saved::sub_quest_event_due) != 1) return false;
    // Must run while the goals are still unmarked: it tests them again and sets their done flags
    // itself.
    notify_reached_goals(app);
    set(app, saved::event_request, kQuestEvent);
    set(app, saved::sub_quest_event_due, 0);
    set(app, saved::sub_quest_closing_pending, 1);
    return true;
}

void eat_data_init(GameLib& app) {
    for (auto& row : app.eat_keep_data) row.fill(-1);
    app.eat_keep_max = 0;
}

void set_eat_data(GameLib& app, EffectSource kind, int id) {
    const auto next = static_cast<std::size_t>(app.eat_keep_max);
    // When the queue is full, the new entry is dropped without a message. `eat_keep_max` is both
    // the number of entries and the index of the next free row.
    if (next >= app.eat_keep_data.size()) return;
    app.eat_keep_data[next] = {static_cast<int>(kind), id};
    ++app.eat_keep_max;
}

// Every condition must reach its minimum; a quest without conditions would count as complete.
// `number` is used as an index without a check, so it must be from 0 to 28.
bool SubQuestClearCheck(const GameLib& app, int number) {
    return std::ranges::all_of(QDAT::sub_quest_clear_tbl[number],
                               [&](const QuestCondition& condition) {
                                   return condition_value(app, condition) >= condition.min_value;
                               });
}

bool SubQuestClearCheck(const GameLib& app) {
    for (int number = 0; number < kDailyQuests; ++number)
        if (daily_quest(app, number).status == Quest::cleared) return true;
    for (int number = 0; number < kSubQuests; ++number) {
        const int status = get(app, saved::quest_states[kFirstSubQuest + number]);
        // Complete quests are left out once the reward was taken, and also while a warp lock
        // applies to their row in the quest book.
        if (status != quest_state::rewarded && SubQuestClearCheck(app, number) &&
            !IsWarpLockQuest(app, quest_book_row(number))) {
            return true;
        }
    }
    return false;
}

bool has_request(const GameLib& app, int number, int destination) {
    const WarpQuestData quest = QDAT::warp_quest_tbl[number];
    // The first entry decides this for the quest, so a table that starts with command 0 hides the
    // request even if later entries are filled.
    const bool has_conditions = quest.CommandTbl[0].Command != 0;  // others are never marked
    if (quest.DestNum != destination || !has_conditions) return false;
    const int state = get(app, saved::quest_states[kFirstSubQuest + number]);
    const bool is_client_away = IsWarpLockQuest(app, quest_book_row(number));
    if (state >= quest_state::rewarded || is_client_away) return false;
    // The client always has a reward that the party hasn't taken yet.
    if (state != quest_state::hidden && SubQuestClearCheck(app, number)) return true;
    // Reached by hidden quests and by visible ones that aren't complete yet. For these, the story
    // conditions alone decide.
    return std::ranges::all_of(quest.CommandTbl, [&](const CommandData& condition) {
        return is_condition_met(app, condition);
    });
}

// A row may have several locks for different parts of the story; one that applies now is enough.
bool IsWarpLockQuest(const GameLib& app, int row) {
    return std::ranges::any_of(QDAT::sub_quest_rura_lock_tbl, [&](const QuestWarpLock& lock) {
        return lock.row == row &&
               is_in_story_period(app, {lock.variable, lock.first_value, lock.end_value});
    });
}

}  // namespace seirinki
