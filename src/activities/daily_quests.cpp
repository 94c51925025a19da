#include "activities/daily_quests.h"

#include <algorithm>
#include <vector>

#include "activities/monster_book.h"
#include "activities/quest_book.h"
#include "common/notify.h"
#include "common/random.h"
#include "data/tables/monster_book.h"
#include "data/texts/names.h"
#include "messages/quests.h"
#include "party/story_points.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRequiredDefeats = 15;

SavedValue daily_quest_state(int index) { return saved::quest_states[kFirstDailyQuest + index]; }

SavedValue daily_quest_count(int index) {
    return index < saved::daily_quest_counts.count ? saved::daily_quest_counts[index]
                                                   : saved::third_daily_quest_count;
}

std::string_view habitat_name(int position) {
    return MSTR::seisoku_point_name[GDAT::habitat_of_heading(
        GDAT::mon_zukan_narabi_tbl2[position])];
}

/// Whether a new daily quest can use this habitat. The player has to know the habitat, no other
/// daily quest may use it, and it has to be the area around a town, because the party can always
/// return there. `position` is the habitat's position in the monster book.
bool can_use_habitat(const GameLib& app, int position) {
    if (!habitat_name(position).ends_with("周辺") || !IsZuaknMapNameDraw(app, position))
        return false;
    for (int other = 0; other < kDailyQuests; ++other)
        if (get(app, saved::daily_quest_habitats[other]) == position) return false;
    return true;
}

bool is_daily_quest_accepted(const GameLib& app, int index) {
    return get(app, saved::daily_quest_accepted[index]) || get(app, saved::option_accept_daily);
}

/// Picks a random habitat that no other daily quest uses. Returns 0 if the player doesn't know
/// enough habitats.
int random_habitat(GameLib& app) {
    std::vector<int> habitats;
    for (const int position : GDAT::monsterGroupZukanIdxTbl)
        if (can_use_habitat(app, position)) habitats.push_back(position);
    if (habitats.empty()) return 0;
    return habitats[static_cast<std::size_t>(srnd(app)) % habitats.size()];
}

}  // namespace

DailyQuest daily_quest(const GameLib& app, int index) {
    const int habitat = get(app, saved::daily_quest_habitats[index]);
    if (habitat == 0) return {};
    DailyQuest quest{get(app, daily_quest_state(index)), std::string(habitat_name(habitat)),
                     std::max(0, kRequiredDefeats - get(app, daily_quest_count(index)))};
    // If another save has already received today's reward for this quest, the quest is over in this
    // save, too, because it would give no reward.
    if (get(app, saved::daily_quests_done[index])) quest.status = Quest::rewarded;
    return quest;
}

bool has_unfinished_daily_quests(const GameLib& app) {
    for (int index = 0; index < kDailyQuests; ++index) {
        const DailyQuest quest = daily_quest(app, index);
        if (!quest.habitat.empty() && quest.status != Quest::rewarded) return true;
    }
    return false;
}

void renew_daily_quests(GameLib& app) {
    const int today = get(app, saved::day_count) + 1;  // 0 = no quests have been chosen yet
    if (get(app, saved::daily_quest_day) == today) return;
    set(app, saved::daily_quest_day, today);
    for (int index = 0; index < kDailyQuests; ++index) {
        const bool has_open_reward = get(app, daily_quest_state(index)) == Quest::cleared;
        if (has_open_reward) continue;
        set(app, saved::daily_quest_habitats[index], 0);
        set(app, daily_quest_state(index), Quest::hidden);
        set(app, daily_quest_count(index), 0);
    }
    update_daily_quests(app);
}

void update_daily_quests(GameLib& app) {
    if (!has_reached(app, StoryPoint::daily_quests)) return;
    for (int index = 0; index < kDailyQuests; ++index) {
        const SavedValue habitat = saved::daily_quest_habitats[index];
        if (get(app, habitat) == 0) set(app, habitat, random_habitat(app));
        const bool is_new =
            get(app, habitat) && get(app, daily_quest_state(index)) == Quest::hidden;
        if (is_new && is_daily_quest_accepted(app, index))
            set(app, daily_quest_state(index), Quest::under_way);
    }
}

void accept_daily_quests(GameLib& app) {
    for (int index = 0; index < kDailyQuests; ++index)
        set(app, saved::daily_quest_accepted[index], 1);
    update_daily_quests(app);
}

void count_daily_quest_defeat(GameLib& app, int area) {
    const int habitat = GDAT::monsterGroupZukanIdxTbl[area];
    for (int index = 0; index < kDailyQuests; ++index) {
        const bool is_counted = daily_quest(app, index).status == Quest::under_way &&
                                get(app, saved::daily_quest_habitats[index]) == habitat;
        if (!is_counted) continue;
        add(app, daily_quest_count(index), 1);
        if (get(app, daily_quest_count(index)) < kRequiredDefeats) continue;
        set(app, daily_quest_state(index), Quest::cleared);
        story_notify_req(app, "討伐依頼達成", message::daily_hunt_done);
    }
}

void SetDailyQuestClear(GameLib& app, int index) {
    set(app, daily_quest_state(index), Quest::rewarded);
    set(app, saved::daily_quests_done[index], 1);
}

}  // namespace seirinki
