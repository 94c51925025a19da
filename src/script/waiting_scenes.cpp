#include "script/waiting_scenes.h"

#include "script/conditions.h"
#include "script/script_image.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the section at which a waiting scene continues now, or -1. The table at label 8 of the
/// script lists these sections. Each entry has conditions that end with 0xff, followed by the
/// section as two digits of base 200.
int find_due_section(const GameLib& app) {
    constexpr int kSceneTableLabel = 8, kEndOfEntry = 0xff, kBase = 200;
    int at = app.scr_label[kSceneTableLabel];
    while (at > 0 && get_byte_code(app, at) == kConditionCode) {
        const auto [all_true, end] = evaluate_conditions(app, at);
        if (get_byte_code(app, end) != kEndOfEntry) return -1;
        const int low_digit = get_byte_code(app, end + 1), high_digit = get_byte_code(app, end + 2);
        if (all_true) return low_digit + kBase * high_digit;
        at = end + 3;
    }
    return -1;
}

}  // namespace

void resume_waiting_scene(GameLib& app) {
    constexpr int kResumedScene = 5;
    if (get(app, saved::event_request) || get(app, saved::event_running)) return;
    const int section = find_due_section(app);
    if (section == -1) return;
    event_init(app);
    set(app, saved::next_section, section);
    set(app, saved::event_kind, event_kind::talk);
    set(app, saved::event_request, kResumedScene);
    set(app, saved::event_running, 1);
}

}  // namespace seirinki
