#include "field/actors/popups.h"

#include <utility>

#include "common/notify.h"
#include "data/texts/items.h"
#include "features/daily_quests.h"
#include "features/sub_quests.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "say/quests.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void tell_of_quests(GameLib& app) {
    for (int quest = 0; quest < place::sub_quest_announced.count; ++quest) {
        const Place told = place::sub_quest_announced[quest];
        if (get(app, told) || !SubQuestClearCheck(app, quest)) continue;
        // If the queue is full, the message is shown later.
        const bool queued = story_notify_req(app, "クエスト条件達成", say::quest_is_done);
        set(app, told, queued);
    }
}

/// Ends the effect of an item that has worn off, and informs the player. If the party stands on an
/// event or a warp, the effect lasts a little longer instead.
void take_worn_off(GameLib& app) {
    WornOff& gone = app.sys->worn_off;
    if (gone.item == -1) return;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    if (gctrl_chr_idx_search_sub(app, app.plyIdx, x, y, {.point_only = true}) == -1)
        set_eat_data(app, Obtained::item, gone.item);
    else
        set(app, gone.left, gone.before);
    gone = {};
}

void pop_up(GameLib& app, int kind) {
    app.eve_chr_num = 0;
    set(app, place::pop_up_kind, kind);
    request_event(app, event_kind::news);
}

}  // namespace

bool PopUpMessageSet(GameLib& app) {
    constexpr int kStory = 3, kThing = 0;
    renew_daily_quests(app);
    tell_of_quests(app);
    const int step = get(app, place::pop_up_step);
    const bool story = step != 0 && get(app, place::pop_up_progress) >= step;
    if (story) {
        set(app, place::pop_up_step, 0);
        pop_up(app, kStory);
    }
    take_worn_off(app);
    if (app.eat_keep_max == 0) return story;
    const int item = app.eat_keep_data[--app.eat_keep_max][1];
    constexpr int kPassageSight = 999;
    if (item == kPassageSight) app.code_put_work_str[0] = "隠し通路を見る力";
    if (item >= 0 && item < ISTR::item_nam_tbl.size())
        app.code_put_work_str[0] = ISTR::item_nam_tbl[item];
    pop_up(app, kThing);
    return true;
}

}  // namespace seirinki
