/*
 * Decides from the saved event state and the message state whether a script holds the field,
 * whether its text may be skipped and what kind of event is running. The lock test is the core:
 * the scene test widens it, another narrows it to the field phase, and queued story notices wait
 * until the scene test is false. The lock test is more than a query, because it also writes the
 * shared window flags.
 */
#include "script/field_lock.h"

#include "common/notify.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "menu/notices.h"
#include "script/message.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "state/window_flags.h"

namespace seirinki {
namespace {

/// Whether the player may skip the text of this kind of event.
bool is_skippable_event(int kind) {
    return kind == event_kind::talk || kind == event_kind::map_entry || kind == event_kind::inn;
}

bool is_script_idle(const GameLib& app) {
    return !get(app, saved::event_running) && !get(app, saved::event_kind) && !app.chr_mov_flg &&
           !is_message_open(app);
}

}  // namespace

// While the field is locked, also keeps `window_flag::script_running` up to date. This flag isn't
// set during a choice.
bool Scr_lock_chk(GameLib& app) {
    if (app.scr_msg_wait_time >= 1) return true;
    int& window_flags = app.sys->shared_data.sys_window_flg;
    // A request other than -1 locks the field before the event itself runs, unless the walk flag
    // equals `walk_flag::all`.
    const bool is_event_about_to_start =
        app.npc_eve_req != -1 && app.player_walk_end_flg != walk_flag::all;
    if (is_event_about_to_start) {
        window_flags |= window_flag::script_running;
        return true;
    }
    // While a message only waits for characters to arrive, the party can move.
    if (app.scr_msg_wait == kWaitForMoves && !app.mov_next_chk) return false;
    if (is_script_idle(app)) return false;
    if (app.scr_msg_wait == kWaitForChoice)
        window_flags &= ~window_flag::script_running;
    else
        window_flags |= window_flag::script_running;
    return true;
}

// With a nonzero wait, `Scr_lock_chk` isn't called, so the window flags keep their state.
bool is_scene_running(GameLib& app) { return app.scr_msg_wait || Scr_lock_chk(app); }

bool Scr_lock_chk_gsys(GameLib& app) { return app.gamPha == kPhaseField && Scr_lock_chk(app); }

bool scr_skip_chk(const GameLib& app) {
    const bool is_reading = is_message_open(app) && app.scr_msg_wait != kWaitForChoice &&
                            !app.rireki_disp_flg && !app.mes_worp_flg &&
                            !get(app, saved::feature_request_state);
    return is_reading && is_skippable_event(get(app, saved::event_kind)) &&
           !get(app, saved::skip_forbidden) && !is_chase_running(app);
}

bool scr_eve_shop_chk(const GameLib& app) {
    return event_kind::is_at_counter(get(app, saved::event_kind));
}
bool scr_eve_yado_chk(const GameLib& app) { return app.yad_plate_flg == 1; }
bool scr_eve_msg_chk(const GameLib& app) {
    return get(app, saved::event_kind) == event_kind::talk && get(app, saved::message_event);
}

void story_notify_ctrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    // During a scene the notices stay queued for a later call.
    if (!sys.story_notify_cnt || is_scene_running(app)) return;
    for (std::size_t i = 0; i < static_cast<std::size_t>(sys.story_notify_cnt); ++i)
        notify_req(app, sys.story_notify_titile[i], sys.story_notify_msg[i], NoticeTime::brief);
    // Without this reset, the next call would request the same notices again.
    sys.story_notify_cnt = 0;
}

}  // namespace seirinki
