#include "script/news_balloons.h"

#include "script/conditions.h"
#include "script/script_image.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

// The table at label 7 of the script lists who has news. Each entry consists of a person, whether
// they have news, and conditions that end with 0xff. The first entry of a person whose conditions
// all hold is used.
void update_event_balloons(GameLib& app) {
    constexpr int kBalloonTableLabel = 7, kEndOfEntry = 0xff, kBalloonPending = 2;
    int at = app.scr_label[kBalloonTableLabel], person = -1, balloon = -1;
    bool entry_found = false;
    const auto next_byte = [&] {
        const int byte = get_byte_code(app, at);
        ++at;
        return byte;
    };
    while (at > 0 && balloon + 1 < saved::event_balloons.count) {
        const int next = next_byte();
        if (next >= static_cast<int>(app.gchr_eve.size())) return;
        if (next != person) {
            person = next;
            entry_found = false;
            ++balloon;
            app.gchr_eve[person] = static_cast<std::int8_t>(balloon + 1);  // 0 = no balloon
            set(app, saved::event_balloons[balloon], 0);
        }
        const int has_news = next_byte();
        const auto [all_true, end] = evaluate_conditions(app, at);
        at = end;
        if (next_byte() != kEndOfEntry) return;
        if (!all_true || entry_found) continue;
        entry_found = true;
        if (has_news) set(app, saved::event_balloons[balloon], kBalloonPending);
    }
}

}  // namespace seirinki
