/*
 * Follows the progress of sub-quests, from counted defeats to the question whether a quest can be
 * reported. sub_quest_count_up raises the saved counters, and sub_quest_event_chk compares them
 * and the bag with the goals and sets a flag. sub_quest_event_set then uses up that flag, tells
 * the player and requests an event. The other checks read the same saved states for lists, shops
 * and warps. A small list of obtained things is kept here too.
 */
#include "features/sub_quests.h"

#include <algorithm>
#include <string>

#include "common/notify.h"
#include "data/engine/map_rules.h"
#include "data/texts/quests.h"
#include "features/book.h"
#include "features/daily_quests.h"
#include "features/quests.h"
#include "field/map/encounters.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/story.h"
#include "say/quests.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// Both states count as running, but defeats are counted only in the first.
constexpr int kAccepted = 1, kAlsoActive = 4;
constexpr int kQuestEvent = 3;

bool runs(const GameLib& app, const QuestCount& goal) {
    const int state = get(app, place::save_byte(goal.state));
    return state == kAccepted || state == kAlsoActive;
}

bool is_reached(const GameLib& app, const QuestCount& goal, bool battle_end, bool dropped) {
    // A negative `done` means that the goal has no such mark and is never announced. A mark that
    // is set stops a second notice.
    if (goal.done < 0 || get(app, place::save_byte(goal.done)) != 0) return false;
    if (goal.things) return dropped && get_have_item_num(app, goal.target) >= goal.count;
    if (get(app, place::save16(goal.defeats)) < goal.count) return false;
    // After a battle, the target has to have been among its monsters, so a goal that was already
    // full isn't set off by another fight.
    return !battle_end || std::ranges::count(app.now_monster_group_tbl, goal.target) > 0;
}

/// Returns the number of finished sub-quests.
int get_quest_clear_num(const GameLib& app) {
    // Values from 99 up count as finished.
    constexpr int kOver = 98;
    int count = 0;
    for (int i = 0; i < kSubQuests; ++i) count += get(app, place::sub_quest_chain[i]) > kOver;
    return count;
}

int value_of(const GameLib& app, const QuestCondition& condition) {
    switch (condition.type) {
        case 0:
            return get(app, place::save_byte(condition.index));
        case 1:
            return get(app, place::save16(condition.index));
        case 2:
            return get_have_item_num(app, condition.index, true);
        case 3:
            return get(app, place::gold);
        case 4:
            return get(app, place::guild_points);
        case 5:
            return get(app, place::level_index[condition.index]);
        case 9:
            return GetZukanNum(app);
        case 10:
            return get(app, place::weapon_record);
        case 11:
            return get_quest_clear_num(app);
        case 14:
            return get(app, place::quest_total);
        case 16:
            return get(app, place::story_bits[condition.index]);
        // An unknown type gives a value so low that ordinary conditions fail.
        default:
            return -9999;
    }
}

/// Tells the player that all monsters of a quest are defeated, or that all its items are found.
/// Does this once per quest.
void tell_what_is_done(GameLib& app) {
    // Asks without the limits of a battle, so that each goal that is reached gets its notice,
    // though sub_quest_event_chk stops at the first.
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        if (!runs(app, goal) || !is_reached(app, goal, false, true)) continue;
        const std::string thing(goal.things ? GetItemName(goal.target) : "");
        // The result becomes the `done` mark. If the notice isn't queued, the mark stays 0 and a
        // later round can tell it again.
        const bool queued =
            goal.things ? story_notify_req(app, say::all_was_found, say::bring_to_client(thing))
                        : story_notify_req(app, say::all_were_defeated, say::tell_client);
        set(app, place::save_byte(goal.done), queued);
    }
}

bool holds(const GameLib& app, const CommandData& asked) {
    switch (asked.Command) {
        case CommandData::least:
            return get(app, place::save16(asked.WorkNum)) >= asked.WorkDat;
        case CommandData::equal:
            return get(app, place::save16(asked.WorkNum)) == asked.WorkDat;
        case CommandData::most:
            return get(app, place::save16(asked.WorkNum)) <= asked.WorkDat;
        case CommandData::no_flag:
            return get(app, place::save_byte(asked.WorkNum)) == 0;
        case CommandData::flag:
            return get(app, place::save_byte(asked.WorkNum)) != 0;
        case CommandData::things:
            return get_have_item_num(app, asked.WorkNum) >= asked.WorkDat;
        default:
            // An entry with another command asks for nothing, so it doesn't stop has_request.
            return true;
    }
}

// Turns a sub-quest's number into its position in the table, which the warp locks use. Gives -1 if
// it isn't listed.
int row_of(int number) {
    const auto& rows = QDAT::sub_quest_narabi_tbl;
    const auto row = std::ranges::find(rows, number + kFirstSubQuest);
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

}  // namespace

void sub_quest_count_up(GameLib& app, int battler) {
    // Enemies follow the party's slots: if those were 4, battler 5 would be enemy 1. A party
    // member gives a negative number, which becomes huge as a size, so the check below refuses it
    // too.
    const auto slot = static_cast<std::size_t>(battler - app.btl_ply_max);
    const int area = area_to_fight(app);
    if (area < 0 || slot >= app.btl_emy_no.size()) return;
    const int enemy = app.btl_emy_no[slot];
    count_for_daily_quests(app, area);
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        if (goal.things || get(app, place::save_byte(goal.state)) != kAccepted) continue;
        const Place count = place::save16(goal.defeats);
        // The count stops at the goal, so further defeats change nothing.
        if (enemy == goal.target && get(app, count) < goal.count) add(app, count, 1);
    }
}

bool is_asked_for(const GameLib& app, int item) {
    return std::ranges::any_of(QDAT::sub_quest_mon_cnt, [&](const QuestCount& goal) {
        return goal.things && goal.target == item && runs(app, goal);
    });
}

void sub_quest_event_chk(GameLib& app, bool battle_end, bool dropped) {
    offer_daily_quests(app);  // the player may have learned about a new habitat
    for (const QuestCount& goal : QDAT::sub_quest_mon_cnt) {
        if (!runs(app, goal)) continue;
        if (!is_reached(app, goal, battle_end, dropped)) continue;
        set(app, place::sub_quest_event_due, 1);
        // One reached goal is enough, since the flag is shared.
        return;
    }
}

// Does nothing and returns false unless the flag is 1. Clearing it makes each check lead to one
// event at most.
bool sub_quest_event_set(GameLib& app) {
    if (get(app, place::sub_quest_event_due) != 1) return false;
    tell_what_is_done(app);
    set(app, place::event_request, kQuestEvent);
    set(app, place::sub_quest_event_due, 0);
    set(app, place::quest_event_due, 1);
    return true;
}

void eat_data_init(GameLib& app) {
    // Unused rows hold -1, and `eat_keep_max` is the next free one.
    for (auto& row : app.eat_keep_data) row.fill(-1);
    app.eat_keep_max = 0;
}

void set_eat_data(GameLib& app, Obtained kind, int id) {
    const auto next = static_cast<std::size_t>(app.eat_keep_max);
    // When the list is full, further entries are dropped.
    if (next >= app.eat_keep_data.size()) return;
    app.eat_keep_data[next] = {static_cast<int>(kind), id};
    ++app.eat_keep_max;
}

bool SubQuestClearCheck(const GameLib& app, int number) {
    // A quest without conditions counts as cleared.
    return std::ranges::all_of(QDAT::sub_quest_clear_tbl[number], [&](const QuestCondition& one) {
        return value_of(app, one) >= one.least;
    });
}

bool SubQuestClearCheck(const GameLib& app) {
    for (int number = 0; number < kDailyQuests; ++number)
        if (daily_quest(app, number).status == Quest::cleared) return true;
    for (int number = 0; number < kSubQuests; ++number) {
        const int status = get(app, place::quest_states[kFirstSubQuest + number]);
        // Being ready isn't enough: a quest that is rewarded or locked for now doesn't count. The
        // lock goes by position, hence row_of.
        if (status != quest_state::rewarded && SubQuestClearCheck(app, number) &&
            !IsWarpLockQuest(app, row_of(number))) {
            return true;
        }
    }
    return false;
}

bool has_request(const GameLib& app, int number, int destination) {
    const WarpQuestData quest = QDAT::warp_quest_tbl[number];
    // A first command of 0 means that the quest has no request here. Without this check, an empty
    // list could pass as fulfilled.
    return quest.DestNum == destination && quest.CommandTbl[0].Command != 0 &&
           get(app, place::quest_states[kFirstSubQuest + number]) < quest_state::rewarded &&
           !IsWarpLockQuest(app, row_of(number)) &&
           std::ranges::all_of(quest.CommandTbl,
                               [&](const CommandData& asked) { return holds(app, asked); });
}

bool IsWarpLockQuest(const GameLib& app, int row) {
    // One matching lock is enough. It applies while its variable lies in the given range, so the
    // answer can change with the story.
    return std::ranges::any_of(QDAT::sub_quest_rura_lock_tbl, [&](const QuestWarpLock& lock) {
        return lock.position == row && is_now(app, {lock.variable, lock.low, lock.high});
    });
}

}  // namespace seirinki
