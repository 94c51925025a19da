#include "features/daily_quests.h"

#include <algorithm>
#include <vector>

#include "common/notify.h"
#include "common/random.h"
#include "data/tables/monster_book.h"
#include "data/texts/names.h"
#include "features/book.h"
#include "features/quests.h"
#include "party/story.h"
#include "say/quests.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kGoal = 15;

Place state_of(int number) { return place::quest_states[kFirstDailyId + number]; }

Place count_of(int number) {
    return number < place::daily_quest_counts.count ? place::daily_quest_counts[number]
                                                    : place::third_daily_quest_count;
}

std::string_view habitat_at(int position) {
    return MSTR::seisoku_point_name[-GDAT::mon_zukan_narabi_tbl2[position] - 2];
}

/// Whether a new daily quest can use this habitat. The player has to know the habitat, no other
/// daily quest may use it, and it has to be the area around a town, because the party can always
/// return there. `position` is the habitat's position in the monster book.
bool can_hunt(const GameLib& app, int position) {
    if (!habitat_at(position).ends_with("周辺") || !IsZuaknMapNameDraw(app, position)) return false;
    for (int other = 0; other < kDailyQuests; ++other)
        if (get(app, place::daily_quest_habitats[other]) == position) return false;
    return true;
}

bool accepted(const GameLib& app, int number) {
    return get(app, place::daily_quest_accepted[number]) || get(app, place::option_accept_daily);
}

/// Picks a random habitat that no other daily quest uses. Returns 0 if the player doesn't know
/// enough habitats.
int draw_ground(GameLib& app) {
    std::vector<int> grounds;
    for (const int position : GDAT::monsterGroupZukanIdxTbl)
        if (can_hunt(app, position)) grounds.push_back(position);
    if (grounds.empty()) return 0;
    return grounds[static_cast<std::size_t>(srnd(app)) % grounds.size()];
}

}  // namespace

DailyQuest daily_quest(const GameLib& app, int number) {
    const int habitat = get(app, place::daily_quest_habitats[number]);
    if (habitat == 0) return {};
    DailyQuest quest{get(app, state_of(number)), std::string(habitat_at(habitat)),
                     std::max(0, kGoal - get(app, count_of(number)))};
    // If another save has already received today's reward for this quest, the quest is over in this
    // save, too, because it would give no reward.
    if (get(app, place::daily_quests_done[number])) quest.status = Quest::rewarded;
    return quest;
}

bool has_daily_quests(const GameLib& app) {
    for (int number = 0; number < kDailyQuests; ++number) {
        const DailyQuest quest = daily_quest(app, number);
        if (!quest.habitat.empty() && quest.status != Quest::rewarded) return true;
    }
    return false;
}

void renew_daily_quests(GameLib& app) {
    const int today = get(app, place::day_count) + 1;
    if (get(app, place::daily_quest_day) == today) return;
    set(app, place::daily_quest_day, today);
    for (int number = 0; number < kDailyQuests; ++number) {
        if (get(app, state_of(number)) == Quest::cleared) continue;
        set(app, place::daily_quest_habitats[number], 0);
        set(app, state_of(number), Quest::hidden);
        set(app, count_of(number), 0);
    }
    offer_daily_quests(app);
}

void offer_daily_quests(GameLib& app) {
    if (!has_passed(app, Gate::requests_of_the_day)) return;
    for (int number = 0; number < kDailyQuests; ++number) {
        const Place habitat = place::daily_quest_habitats[number];
        if (get(app, habitat) == 0) set(app, habitat, draw_ground(app));
        const bool new_one = get(app, habitat) && get(app, state_of(number)) == Quest::hidden;
        if (new_one && accepted(app, number)) set(app, state_of(number), Quest::under_way);
    }
}

void accept_daily_quests(GameLib& app) {
    for (int number = 0; number < kDailyQuests; ++number)
        set(app, place::daily_quest_accepted[number], 1);
    offer_daily_quests(app);
}

void count_for_daily_quests(GameLib& app, int area) {
    const int here = GDAT::monsterGroupZukanIdxTbl[area];
    for (int number = 0; number < kDailyQuests; ++number) {
        const bool counts = daily_quest(app, number).status == Quest::under_way &&
                            get(app, place::daily_quest_habitats[number]) == here;
        if (!counts) continue;
        add(app, count_of(number), 1);
        if (get(app, count_of(number)) < kGoal) continue;
        set(app, state_of(number), Quest::cleared);
        story_notify_req(app, "討伐依頼達成", say::daily_hunt_done);
    }
}

void SetDailyQuestClear(GameLib& app, int number) {
    set(app, state_of(number), Quest::rewarded);
    set(app, place::daily_quests_done[number], 1);
}

}  // namespace seirinki
