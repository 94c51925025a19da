#include "party/party.h"

#include "common/counted_actions.h"
#include "data/texts/quests.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Quests that count as the current one once they are completed and the story has no quest left.
constexpr int kFallbackQuests[] = {120, 89};

void save_current_quest(GameLib& app, int) { set(app, saved::save_list_quest, get_now_quest(app)); }

void update_after_load(GameLib& app, int) {
    if (has_reached(app, StoryPoint::permanent_warps) && !has_reached(app, StoryPoint::ending))
        set(app, saved::warp_locked, 0);
    // In older saves, a script locked warping in places that are now locked by
    // `map_rura_kinsi_tbl`. Clear that lock here, or warping would stay locked after the party has
    // left the place.
    if (IsNowMapRuraLock(app)) set(app, saved::warp_locked, 0);
    load_party_names(app);
    update_ticket_items(app);
    quest_clear_reset(app);
    trophy_data_chk(app);
}

void update_trophies(GameLib& app, CountedAction action, int) {
    if (action == CountedAction::dealt_record_damage || action == CountedAction::took_record_damage)
        trophy_data_chk(app);
}

}  // namespace

void party_init(GameLib& app) {
    app.sys->before_save.push_back(save_current_quest);
    app.sys->after_load.push_back(update_after_load);
    app.sys->after_new_game.push_back(load_party_names);
    on_counted_action(update_trophies);
    load_party_names(app);
}

void update_ticket_items(GameLib& app) {
    item_set(app, item_id::draw_ticket, get(app, saved::prize_draw_tickets));
    item_set(app, item_id::roulette_card, get(app, saved::roulette_plays));
}

void quest_clear_reset(GameLib& app) {
    constexpr bool kIncludeUnfinished = true;
    const auto completed_count = [&](QuestList list) {
        return static_cast<std::int8_t>(get_quest_num(app, !kIncludeUnfinished, list));
    };
    const auto previous_count = app.quest_clear_num;
    app.quest_clear_num = completed_count(QuestList::story);
    app.quest_clear_num2 = completed_count(QuestList::sub_quests);
    if (app.quest_clear_num != previous_count)
        load_party_names(app);  // the story may have named a character
}

int get_now_quest(const GameLib& app) {
    for (int i = 0; i < kStoryQuests; ++i) {
        const int quest = QDAT::quest_narabi_tbl[i];
        if (quest < 0) break;
        if (get(app, saved::quest_states[quest]) == quest_state::under_way) return quest;
    }
    for (const int quest : kFallbackQuests)
        if (get(app, saved::quest_states[quest]) == quest_state::cleared) return quest;
    return -1;
}

}  // namespace seirinki
