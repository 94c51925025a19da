#include "script/interpreter.h"

#include <algorithm>

#include "input/keys.h"
#include "runtime/log.h"
#include "script/beat.h"
#include "script/choices.h"
#include "script/image.h"
#include "script/message.h"
#include "script/operations.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void run_operations(GameLib& app) {
    app.uin_sindo = 0;
    app.scr_msg_shop_msg_flg = app.scr_msg_arena_msg_flg = app.yad_plate_flg = 0;
    app.at_counter = false;
    if (app.scr_idx < 0) return;
    Flow flow = Flow::go_on;
    for (int count = 0; flow == Flow::go_on && app.scr_msg_idx == -1; ++count) {
        if (count == kMostOperations || app.scr_idx >= app.all_scr_size) {
            rt::log("the event script runs without a pause, or past its end");
            break;
        }
        const int code = get_scr_code(app, app.scr_idx++, Operand::operation);
        flow = operation_of(code).run(app, {app});
    }
    set(app, place::script_loop_mark, 0);
}

/// Decrements `frames`. Returns false if there were none left.
template <class T>
bool run_down(T& frames) {
    if (frames <= 0) return false;
    --frames;
    return true;
}

/// Whether key presses are hidden from the script in this frame. Also advances the timers that
/// determine this, so call it once per frame.
bool hides_keys(GameLib& app) {
    // New text after `kSilence` frames without text hides key presses for `kSurprise` frames,
    // because they may still be meant for the map.
    constexpr int kSilence = 20, kSurprise = 20;
    if (app.scr_msg_draw_cnt_old == 0 && app.scr_msg_draw_cnt != 0)
        app.spc_key_zero_cnt_time = app.not_scr_msg_draw_cnt < kSilence ? 3 : kSurprise;
    const bool banner = run_down(app.not_key_zero_cnt_time);
    if (app.scr_msg_draw_cnt_old != 0)
        app.not_scr_msg_draw_cnt = 0;
    else if (app.not_scr_msg_draw_cnt < kSilence)
        ++app.not_scr_msg_draw_cnt;
    const bool begins = app.scr_msg_put_cnt < 1 && app.not_scr_msg_draw_cnt <= 1;
    if (begins && !banner) app.key_zero_cnt_time = 2;
    const bool page_begins = run_down(app.key_zero_cnt_time);
    const bool text_begins = run_down(app.spc_key_zero_cnt_time);
    const bool text_stands = !app.msg_null_flg && run_down(app.sys->msg_skip_wait);
    return page_begins || text_begins || text_stands;
}

/// When a page has become complete, requests its entry in the history and prevents the player from
/// turning it at once.
void notice_complete_page(GameLib& app, int before) {
    const bool complete = app.scr_msg_put_cnt == app.scr_msg_cnt_max && app.scr_msg_put_cnt != 0;
    if (!complete || app.scr_msg_record) return;
    if (before != app.scr_msg_put_cnt) app.sys->msg_skip_wait += 2;
    app.scr_msg_draw_chk = kJustComplete;
    app.scr_msg_record = 1;
}

}  // namespace

void scr_go(GameLib& app) {
    const auto triggers = app.joyTrg, keys = app.joyCnt, pad = app.joyCntPad;
    const int revealed = app.scr_msg_put_cnt;
    const bool asked = app.scr_msg_wait == kForChoice && answer_count(app) > 0;
    run_down(app.sys->pressed_early);
    if (hides_keys(app) && !asked) {
        if ((app.joyCnt | app.joyCntPad) & kSelect) app.sys->pressed_early = kNodFrames;
        app.joyTrg = app.joyCnt = app.joyCntPad = 0;
    }
    run_down(app.scr_msg_skip_key_wait);

    if (message_runs(app)) {
        message_step(app);
    } else {
        beat_step(app);
        run_operations(app);
    }

    notice_complete_page(app, revealed);
    app.joyTrg = triggers;
    app.joyCnt = keys;
    app.joyCntPad = pad;
    app.scr_msg_draw_cnt_old = app.scr_msg_draw_cnt;
    app.scr_msg_draw_cnt = 0;
}

}  // namespace seirinki
