#include "field/actors/pending_events.h"

#include <utility>

#include "activities/daily_quests.h"
#include "activities/sub_quests.h"
#include "common/notify.h"
#include "data/texts/items.h"
#include "field/actors/collisions.h"
#include "field/actors/events.h"
#include "messages/quests.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

void announce_finished_quests(GameLib& app) {
    for (int quest = 0; quest < saved::sub_quest_announced.count; ++quest) {
        const SavedValue announced_flag = saved::sub_quest_announced[quest];
        if (get(app, announced_flag) || !SubQuestClearCheck(app, quest)) continue;
        // If the queue is full, the message is shown later.
        const bool queued = story_notify_req(app, "クエスト条件達成", message::quest_is_done);
        set(app, announced_flag, queued);
    }
}

/// Informs the player that an item's effect has worn off. If the party stands on an event or a
/// warp, the effect lasts a little longer instead.
void report_expired_effect(GameLib& app) {
    ExpiredEffect& expired = app.sys->expired_effect;
    if (expired.item == -1) return;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    if (gctrl_chr_idx_search_sub(app, app.plyIdx, x, y, {.point_only = true}) == -1)
        set_eat_data(app, EffectSource::item, expired.item);
    else
        set(app, expired.remaining_steps, expired.previous_steps);
    expired = {};
}

void request_news_event(GameLib& app, int kind) {
    app.eve_chr_num = 0;
    set(app, saved::pop_up_kind, kind);
    request_event(app, event_kind::pop_up);
}

/// Starts the event that reports news of the story, if there are any. Returns whether it did.
bool announce_story_news(GameLib& app) {
    constexpr int kStoryNews = 3;
    const int step = get(app, saved::pop_up_step);
    const bool has_news = step != 0 && get(app, saved::pop_up_progress) >= step;
    if (!has_news) return false;
    set(app, saved::pop_up_step, 0);
    request_news_event(app, kStoryNews);
    return true;
}

/// Starts the event that reports an expired effect, if there is one. Returns whether it did.
bool announce_item_news(GameLib& app) {
    constexpr int kItemNews = 0;
    if (app.eat_keep_max == 0) return false;
    --app.eat_keep_max;
    const auto& [source, item] = app.eat_keep_data[app.eat_keep_max];
    constexpr int kPassageSight = 999;
    if (item == kPassageSight) app.code_put_work_str[0] = "隠し通路を見る力";
    if (item >= 0 && item < ISTR::item_nam_tbl.size())
        app.code_put_work_str[0] = ISTR::item_nam_tbl[item];
    request_news_event(app, kItemNews);
    return true;
}

}  // namespace

bool PopUpMessageSet(GameLib& app) {
    renew_daily_quests(app);
    announce_finished_quests(app);
    const bool has_story_news = announce_story_news(app);
    report_expired_effect(app);
    const bool has_item_news = announce_item_news(app);
    return has_story_news || has_item_news;
}

}  // namespace seirinki
