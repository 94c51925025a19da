#include "script/interpreter.h"

#include <algorithm>

#include "input/keys.h"
#include "runtime/log.h"
#include "script/beat_timer.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/operations.h"
#include "script/script_image.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Resets what the last conversation has left behind: the depth of its choices, and the state of a
/// question in a shop, an arena or an inn.
void reset_conversation(GameLib& app) {
    app.uin_sindo = 0;
    app.scr_msg_shop_msg_flg = app.scr_msg_arena_msg_flg = app.yad_plate_flg = 0;
    app.has_greeted_customer = false;
}

void run_operations(GameLib& app) {
    if (app.scr_idx < 0) return;
    Flow flow = Flow::proceed;
    for (int count = 0; flow == Flow::proceed && app.scr_msg_idx == -1; ++count) {
        if (count == kMaxOperationsPerFrame || app.scr_idx >= app.all_scr_size) {
            rt::log("the event script runs without a pause, or past its end");
            break;
        }
        const int code = get_scr_code(app, app.scr_idx++, Operand::operation);
        flow = find_operation(code).run(app, Operands{app});
    }
    set(app, saved::script_loop_flag, 0);
}

/// Decrements `frames`. Returns false if there were none left.
template <class T>
bool count_down(T& frames) {
    if (frames <= 0) return false;
    --frames;
    return true;
}

/// Makes new text hide key presses briefly. After `kSilentFrames` frames without text it hides them
/// for longer, because they may still be meant for the map.
void hide_keys_from_new_text(GameLib& app) {
    constexpr int kSilentFrames = 20, kLongHidingFrames = 20, kShortHidingFrames = 3;
    const bool had_text = app.scr_msg_draw_cnt_old != 0, has_text = app.scr_msg_draw_cnt != 0;
    if (!had_text && has_text)
        app.spc_key_zero_cnt_time =
            app.not_scr_msg_draw_cnt < kSilentFrames ? kShortHidingFrames : kLongHidingFrames;
    if (had_text)
        app.not_scr_msg_draw_cnt = 0;
    else if (app.not_scr_msg_draw_cnt < kSilentFrames)
        ++app.not_scr_msg_draw_cnt;
}

/// Advances the timers that hide key presses from the script. Returns whether they are hidden in
/// this frame. Call once per frame.
bool update_key_hiding(GameLib& app) {
    constexpr int kPageStartFrames = 2;
    hide_keys_from_new_text(app);
    const bool keeps_keys_visible = count_down(app.not_key_zero_cnt_time);
    const bool is_page_starting = app.scr_msg_put_cnt < 1 && app.not_scr_msg_draw_cnt <= 1;
    if (is_page_starting && !keeps_keys_visible) app.key_zero_cnt_time = kPageStartFrames;
    const bool page_begins = count_down(app.key_zero_cnt_time);
    const bool text_begins = count_down(app.spc_key_zero_cnt_time);
    bool turn_delayed = false;
    if (!app.msg_null_flg) turn_delayed = count_down(app.sys->msg_skip_wait);
    return page_begins || text_begins || turn_delayed;
}

/// When a page has become complete, requests its entry in the history and prevents the player from
/// turning it at once.
void handle_completed_page(GameLib& app, int previous_letters) {
    constexpr int kTurnDelayFrames = 2;
    const bool complete = app.scr_msg_put_cnt == app.scr_msg_cnt_max && app.scr_msg_put_cnt != 0;
    if (!complete || app.scr_msg_record) return;
    if (previous_letters != app.scr_msg_put_cnt) app.sys->msg_skip_wait += kTurnDelayFrames;
    app.scr_msg_draw_chk = kLogDelayFrames;
    app.scr_msg_record = 1;
}

}  // namespace

void keep_keys_visible(GameLib& app, int frames) {
    app.not_key_zero_cnt_time = frames;
    app.key_zero_cnt_time = 0;
}

void scr_go(GameLib& app) {
    // Key presses are only hidden from the script, so they are restored at the end.
    const auto triggers = app.joyTrg, keys = app.joyCnt, pad = app.joyCntPad;
    const int letters_before = app.scr_msg_put_cnt;
    const bool in_choice = app.scr_msg_wait == kWaitForChoice && answer_count(app) > 0;
    count_down(app.sys->early_press_frames);
    const bool hides_keys = update_key_hiding(app);
    if (hides_keys && !in_choice) {
        if ((app.joyCnt | app.joyCntPad) & kSelect) app.sys->early_press_frames = kEarlyPressFrames;
        app.joyTrg = app.joyCnt = app.joyCntPad = 0;
    }
    count_down(app.scr_msg_skip_key_wait);

    if (is_message_open(app)) {
        update_message(app);
    } else {
        update_beat(app);
        reset_conversation(app);
        run_operations(app);
    }

    handle_completed_page(app, letters_before);
    app.joyTrg = triggers;
    app.joyCnt = keys;
    app.joyCntPad = pad;
    app.scr_msg_draw_cnt_old = app.scr_msg_draw_cnt;
    app.scr_msg_draw_cnt = 0;
}

}  // namespace seirinki
