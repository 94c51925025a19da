#include "party/party.h"

#include "data/texts/names.h"
#include "party/counters.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void follow_load(GameLib& app, int) {
    show_tickets(app);
    quest_clear_reset(app);
    trophy_data_chk(app);
}

}  // namespace

void party_init(GameLib& app) {
    app.sys->after_load.push_back(follow_load);
    for (std::size_t i = 0; i <= kCharacters; ++i)  // the last one belongs to a phantom
        app.ply_name_tbl[i] = GDAT::chr_name_tbl[static_cast<std::ptrdiff_t>(i)];
}

void show_tickets(GameLib& app) {
    constexpr int kDrawTicket = 380, kRouletteCard = 383;
    item_set(app, kDrawTicket, get(app, place::draw_tickets));
    item_set(app, kRouletteCard, get(app, place::roulette_plays));
}

void quest_clear_reset(GameLib& app) {
    const auto over = [&](QuestList list) {
        return static_cast<std::int8_t>(get_quest_num(app, false, list));
    };
    app.quest_clear_num = over(QuestList::story);
    app.quest_clear_num2 = over(QuestList::sub_quests);
}

}  // namespace seirinki
