#include "script/news.h"

#include "script/conditions.h"
#include "script/image.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

// The table at label 7 of the script lists who has news. Each entry consists of a person, whether
// they have news, and questions that end with 0xff. The first entry of a person whose questions all
// hold is used.
void find_who_has_news(GameLib& app) {
    constexpr int kLabel = 7, kEntryEnds = 0xff, kWaits = 2;
    int at = app.scr_label[kLabel], person = -1, event = -1;
    bool known = false;
    while (at > 0 && event + 1 < place::event_balloons.count) {
        const int next = get_byte_code(app, at++);
        if (next >= static_cast<int>(app.gchr_eve.size())) return;
        if (next != person) {
            person = next;
            known = false;
            app.gchr_eve[person] = static_cast<std::int8_t>(++event + 1);
            set(app, place::event_balloons[event], 0);
        }
        const int news = get_byte_code(app, at++);
        bool holds = true;
        while (get_byte_code(app, at) == kQuestionCode) {
            ++at;
            if (!question_holds(app, at)) holds = false;
        }
        if (get_byte_code(app, at++) != kEntryEnds) return;
        if (!holds || known) continue;
        known = true;
        if (news) set(app, place::event_balloons[event], kWaits);
    }
}

}  // namespace seirinki
