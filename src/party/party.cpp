#include "party/party.h"

#include "common/deeds.h"
#include "data/texts/quests.h"
#include "party/counters.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "party/story.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void remember_quest(GameLib& app, int) { set(app, place::current_quest, get_now_quest(app)); }

void follow_load(GameLib& app, int) {
    if (has_passed(app, Gate::warps_for_good) && !has_passed(app, Gate::ending))
        set(app, place::warp_locked, 0);
    // In older saves, a script locked warping in places that are now locked by
    // `map_rura_kinsi_tbl`. Clear that lock here, or warping would stay locked after the party has
    // left the place.
    if (IsNowMapRuraLock(app)) set(app, place::warp_locked, 0);
    read_names(app);
    show_tickets(app);
    quest_clear_reset(app);
    trophy_data_chk(app);
}

void follow_record(GameLib& app, Deed deed, int) {
    if (deed == Deed::dealt_most || deed == Deed::took_most) trophy_data_chk(app);
}

}  // namespace

void party_init(GameLib& app) {
    app.sys->before_save.push_back(remember_quest);
    app.sys->after_load.push_back(follow_load);
    app.sys->game_begun.push_back(read_names);
    count_deeds(follow_record);
    read_names(app);
}

void show_tickets(GameLib& app) {
    item_set(app, thing::draw_ticket, get(app, place::draw_tickets));
    item_set(app, thing::roulette_card, get(app, place::roulette_plays));
}

void quest_clear_reset(GameLib& app) {
    const auto over = [&](QuestList list) {
        return static_cast<std::int8_t>(get_quest_num(app, false, list));
    };
    const auto ended = app.quest_clear_num;
    app.quest_clear_num = over(QuestList::story);
    app.quest_clear_num2 = over(QuestList::sub_quests);
    if (app.quest_clear_num != ended) read_names(app);  // the story may have named a character
}

int get_now_quest(const GameLib& app) {
    for (int i = 0; i < kStoryQuests; ++i) {
        const int quest = QDAT::quest_narabi_tbl[i];
        if (quest < 0) break;
        if (get(app, place::quest_states[quest]) == quest_state::under_way) return quest;
    }
    for (const int last : {120, 89})
        if (get(app, place::quest_states[last]) == quest_state::cleared) return last;
    return -1;
}

}  // namespace seirinki
