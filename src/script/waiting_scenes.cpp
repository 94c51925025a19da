#include "script/waiting_scenes.h"

#include "script/conditions.h"
#include "script/image.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the section at which a waiting scene continues now, or -1. The table at label 8 of the
/// script lists these sections. Each entry has questions that end with 0xff, followed by the
/// section.
int section_in_time(const GameLib& app) {
    constexpr int kLabel = 8, kEntryEnds = 0xff, kDigit = 200;
    int at = app.scr_label[kLabel];
    while (at > 0 && get_byte_code(app, at) == kQuestionCode) {
        bool holds = true;
        while (get_byte_code(app, at) == kQuestionCode) {
            ++at;
            if (!question_holds(app, at)) holds = false;
        }
        if (get_byte_code(app, at) != kEntryEnds) return -1;
        if (holds) return get_byte_code(app, at + 1) + kDigit * get_byte_code(app, at + 2);
        at += 3;
    }
    return -1;
}

}  // namespace

void take_up_waiting_scene(GameLib& app) {
    constexpr int kWaited = 5;
    if (get(app, place::event_request) || get(app, place::event_running)) return;
    const int section = section_in_time(app);
    if (section == -1) return;
    event_init(app);
    set(app, place::next_section, section);
    set(app, place::event_kind, event_kind::talk);
    set(app, place::event_request, kWaited);
    set(app, place::event_running, 1);
}

}  // namespace seirinki
