#include "script/message.h"

#include <algorithm>
#include <utility>

#include "common/notify.h"
#include "field/actors/move_slots.h"
#include "field/actors/press_buffer.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "messages/system.h"
#include "platform/sound.h"
#include "script/choices.h"
#include "script/field_lock.h"
#include "script/history.h"
#include "script/message_drawing.h"
#include "script/message_feed.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "script/sections.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `option_text_speed`.
enum TextSpeed { kSlowText, kNormalText, kInstantText };
constexpr SavedValue skipping_explained = saved::save_byte(6507);

bool is_skipping(const GameLib& app) { return get(app, saved::is_skipping_text); }
bool are_moves_running(const GameLib& app) { return has_awaited_paths(app); }
bool is_page_complete(const GameLib& app) { return app.scr_msg_put_cnt >= app.scr_msg_cnt_max; }

/// Explains skipping to the player when the skip button is used for the first time, because the
/// button's label doesn't say enough.
void explain_skipping(GameLib& app) {
    if (get(app, skipping_explained)) return;
    set(app, skipping_explained, 1);
    notify_req(app, message::talk_is_skipped, message::how_to_stop_skipping, NoticeTime::brief);
    notify_req(app, message::skipped_words, message::stay_in_log, NoticeTime::brief);
}

/// Shows the skip button and handles presses on it.
void update_skip_button(GameLib& app) {
    app.scr_msg_skip_disp_flg = 0;
    if (!scr_skip_chk(app)) return;
    if (app.scr_msg_skip_disp_wait) {
        --app.scr_msg_skip_disp_wait;
        return;
    }
    app.scr_msg_skip_disp_flg = 1;
    // The back key ends skipping but doesn't start it. Otherwise a player who only wants to go back
    // would miss a scene.
    const bool back = app.joyOldOffTrg & kCancel && is_skipping(app);
    const bool tapped = app.joyOffTrg & kCancel;
    const bool pressed = tapped || back || IsButtonDownSoftKey(app, soft_key::skip_text);
    if (!pressed || app.scr_msg_skip_key_wait) return;
    snd_req_sub(app, sound::confirm, is_skipping(app) ? kChannelEffect : kChannelEffect2);
    set(app, saved::is_skipping_text, !is_skipping(app));
    if (is_skipping(app)) explain_skipping(app);
    constexpr int kFramesBetweenPresses = 15;
    app.scr_msg_skip_key_wait = kFramesBetweenPresses;
}

/// Opens the history if its button was pressed. Returns whether it has opened; in that case the
/// message does nothing else in this frame.
bool update_history_button(GameLib& app) {
    const bool pressed = app.joyTrg & kSoftKey2 || Input_GetButtonDown(app, Button::left_shoulder);
    if (!pressed || !can_open_history(app)) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.genFlgKeep = static_cast<std::int8_t>(app.genFlg);
    app.itemIdxKeepFlag = true;
    rireki_init(app);
    return true;
}

/// Runs a transition for one frame. Returns true while the message has to wait for it.
bool update_transition(GameLib& app) {
    if (!app.efe_draw_flg) return false;
    if (app.efe_draw_flg & kEffectEnded)
        app.efe_draw_flg = 0;
    else
        disp_efe_ctrl(app);
    return true;
}

bool has_pending_effects(const GameLib& app) {
    return app.tefe_lock_cnt < app.sys->requestEfectCounter;
}

/// Handles the next pause of the page: no new letters appear until its frames have passed. A page
/// with a pause at its end turns automatically.
void update_page_pause(GameLib& app) {
    auto& pause = app.page_pauses.front();
    if (app.scr_msg_put_cnt < pause.at) return;
    --pause.frames;
    if (pause.frames > 0) return;
    if (is_page_complete(app)) app.next_key_wait_off = true;
    app.page_pauses.erase(app.page_pauses.begin());
}

/// Shows the next letters of the page, or all of them at once, for example while text is skipped.
void reveal_letters(GameLib& app) {
    if (app.not_flip_cnt) return;
    const bool at_once = is_skipping(app) || app.next_key_wait_off || app.sys->early_press_frames ||
                         get(app, saved::option_text_speed) == kInstantText;
    const int next = at_once ? app.scr_msg_cnt_max : app.scr_msg_put_cnt + app.scr_msg_cnt_add;
    const bool has_pause = !app.page_pauses.empty();
    app.scr_msg_put_cnt =
        std::min(next, has_pause ? app.page_pauses.front().at : app.scr_msg_cnt_max);
    if (has_pause) update_page_pause(app);
}

/// Shows all letters at once. Only a pause at the end of the page remains.
void complete_page(GameLib& app) {
    std::erase_if(app.page_pauses,
                  [&](const auto& pause) { return pause.at < app.scr_msg_cnt_max; });
    app.scr_msg_put_cnt = app.scr_msg_cnt_max;
}

/// Whether the player presses the key that turns the page. The key press that started the
/// conversation doesn't count, however long the key is held. Otherwise it would skip the first
/// page.
bool is_turn_key_pressed(const GameLib& app) {
    const auto keys =
        app.sys->is_start_press_held ? app.joyCnt & app.joyNowTrg : app.joyCnt | app.joyCntPad;
    return keys & kSelect;
}

/// Moves walking characters to their destinations faster while the confirm key is held. The number
/// of frames that are skipped rises with every third frame.
void speed_up_moves(GameLib& app) {
    constexpr int kFramesPerLevel = 3;
    const bool held = app.joyCnt & kSelect && !(app.joyTrg & kSelect);
    if (!held || app.not_flip_cnt || is_chase_running(app)) return;
    app.msg_skip_cnt = std::min(app.msg_skip_cnt + 1, app.sys->MsgChrMoveSkipCnt);
    const int skipped_frames = app.msg_skip_cnt / kFramesPerLevel;
    if (app.msg_skip_cnt > kFramesPerLevel) chr_move_finish(app, skipped_frames);
}

/// Whether a key press follows the one that turned the last page so soon that it isn't meant for
/// this page. Otherwise players who press twice by habit would never see the second page. If they
/// hold the key the second time, its repeats are ignored for longer.
bool is_early_press(const GameLib& app) {
    constexpr int kDoubleClickFrames = 18, kHeldKeyFrames = 30;
    const int min_frames = app.joyNowTrg & kSelect ? kDoubleClickFrames : kHeldKeyFrames;
    return app.sysTim - app.sys->page_turned_at < min_frames;
}

/// Turns a complete page, unless the key press was probably not meant for it.
void turn_page(GameLib& app) {
    const bool turns_automatically = is_skipping(app) || app.next_key_wait_off;
    if (!turns_automatically) {
        if (is_early_press(app)) {
            app.sys->early_press_frames = kEarlyPressFrames;
            return;
        }
        if (app.joyNowTrg & kSelect) app.sys->page_turned_at = app.sysTim;
    }
    // A page is usually added to the history a few frames after its last letter has appeared. Add
    // it now if the page is turned earlier, because text is skipped or a choice follows.
    const bool is_logged = app.scr_msg_record && app.scr_msg_draw_chk == 0;
    if (!is_logged) msg_rireki_set(app);
    ignore_taps_after_reading(app);
    next_msg_set(app);
}

/// Handles a press of the key that turns the page. The first press only completes the page.
void complete_or_turn_page(GameLib& app) {
    const bool is_just_completed = app.scr_msg_draw_chk != 0;
    if (is_just_completed && !is_skipping(app)) {
        app.sys->early_press_frames = kEarlyPressFrames;
        return;
    }
    if (is_page_complete(app)) return turn_page(app);
    complete_page(app);
    app.joy_wait = 3;  // the same key press must not also turn the page
}

void update_key_wait(GameLib& app, bool just_read) {
    if (are_moves_running(app))
        speed_up_moves(app);
    else
        app.mov_next_flg = false;
    const bool must_wait = just_read || is_transition_running(app) || has_pending_effects(app);
    if (!must_wait && app.msgSendWait > 0) --app.msgSendWait;
    if (must_wait || !IsScrMsgSelect(app)) {
        if (is_transition_running(app)) disp_efe_ctrl(app);
        return reveal_letters(app);
    }
    app.mov_next_flg = false;
    complete_or_turn_page(app);
}

/// Whether the next page has to wait until the characters have stopped.
bool must_wait_for_moves(const GameLib& app) {
    const bool has_follow_up_event = app.move_chr_cnt == 1 && app.move_aft_eve != -1;
    return are_moves_running(app) && !has_follow_up_event && !app.scr_msg_wait_mode &&
           !app.mov_next_chk;
}

void update_moves_wait(GameLib& app) {
    const bool must_wait_for_effects = update_transition(app) || has_pending_effects(app);
    if (!must_wait_for_effects && must_wait_for_moves(app)) {
        speed_up_moves(app);
    } else if (!must_wait_for_effects) {
        if (std::exchange(app.mov_next_chk, false)) app.mov_next_flg = true;
        next_msg_set(app);
    }
    cptDraw_clr(app, app.bup_not_clr);
}

/// Handles a page without text: waits for the moves and effects that its commands have started.
void update_commands_wait(GameLib& app) {
    const int mode = app.scr_msg_wait_mode;  // `scr_msg_clr` resets it
    if (!app.page_commands.empty()) return;
    cptDraw_clr(app, app.bup_not_clr);
    app.old_scr_msg_wait = 1;
    scr_msg_clr(app);
    app.scr_msg_wait = kWaitForMoves;
    app.scr_msg_wait_mode = mode;
    mes_chr_make_chk(app);
    if (mode == 0 && !app.bup_not_clr && are_moves_running(app))
        bup_set(app, kNoPortrait, kAllPositions);
}

void follow_jump(GameLib& app) {
    const bool is_call = std::exchange(app.msg_not_clr_cnt, 0) != 0;
    if (is_call) {
        // Only clears the text. `next_msg_set` would also end balloons and transitions.
        scr_msg_clr(app);
        msg_jmp_chk(app);
    } else {
        next_msg_set(app);
    }
    app.scr_msg_wait = kNotWaiting;
}

/// Continues the message when a feature, such as a shop or a battle, has ended.
void resume_after_feature(GameLib& app) {
    if (get(app, saved::feature_request_state) != feature_state::finished) return;
    set(app, saved::feature_request_state, feature_state::none);
    next_msg_set(app);
    bup_init(app);
    app.sel_idx = app.uin_cnt = app.uin_cnt_max = 0;
    app.cptDrw &= ~kDrawWindow;
}

/// Ends the message without waiting for a key if its last page is empty. Returns whether it has
/// ended.
bool end_if_empty(GameLib& app, bool just_read) {
    const bool is_empty = app.scr_msg_line == 0 && app.scr_msg[0].empty();
    if (!just_read || app.scr_msg_wait != kWaitForKey || !is_empty) return false;
    if (app.scr_msg_idx != -1) app.scr_msg_idx_mem = app.scr_msg_idx;
    app.scr_msg_idx = -1;
    app.scr_msg_wait_mode = 0;
    next_msg_set(app);
    app.msg_not_clr_cnt = 0;
    ++app.not_flip_cnt;
    return true;
}

/// If the screen is filled with black or white, moves the fill behind the message window once there
/// is text.
void move_fill_behind_text(GameLib& app) {
    const int current = get(app, saved::screen_fill);
    if (app.msg_null_flg) return;
    if (current == fill::black) set(app, saved::screen_fill, fill::black_behind_window);
    if (current == fill::white) set(app, saved::screen_fill, fill::white_behind_window);
}

void request_drawing(GameLib& app) {
    app.cptDrw |= app.msgFlg;
    if (does_transition_hide_window(app)) app.cptDrw &= ~(kDrawWindow | kDrawPortraits);
}

void update_wait(GameLib& app, bool just_read) {
    switch (app.scr_msg_wait) {
        case kWaitForKey:
            return update_key_wait(app, just_read);
        case kWaitForChoice:
            return update_choice(app);
        case kWaitForMoves:
            return update_moves_wait(app);
        case kCommandsOnly:
            return update_commands_wait(app);
        case kWaitForFeature:
            return resume_after_feature(app);
    }
}

/// Reads the message up to its next stop, and runs the commands of a complete page. Returns whether
/// anything was read.
bool read_page(GameLib& app) {
    const bool just_read = read_message(app);
    if (app.scr_msg_wait != kNotWaiting) scr_msg_code_set(app);
    return just_read;
}
bool is_jump_ready(const GameLib& app) {
    return app.scr_msg_wait == kWaitForJump && app.page_commands.empty();
}

/// Counts down the frames for which a command has paused the whole message. Returns whether the
/// message is paused.
bool update_message_pause(GameLib& app) {
    if (app.scr_msg_wait_time <= 0) return false;
    if (!app.not_flip_cnt && !app.not_flip_cnt_w)
        app.scr_msg_wait_time = is_skipping(app) ? 0 : app.scr_msg_wait_time - 1;
    update_skip_button(app);
    update_history_button(app);
    return true;
}

}  // namespace

bool is_message_open(const GameLib& app) {
    return app.scr_msg_idx != -1 || app.scr_msg_wait != kNotWaiting;
}

void update_message(GameLib& app) {
    if (app.rireki_disp_flg) return;
    const bool is_paused = update_message_pause(app);
    if (is_paused) return;
    bool just_read = read_page(app);
    constexpr int kMaxJumps = 20;  // in one frame
    for (int i = 0; i < kMaxJumps && is_jump_ready(app); ++i) {
        follow_jump(app);
        just_read = read_page(app);
    }
    if (end_if_empty(app, just_read)) return;
    move_fill_behind_text(app);
    request_drawing(app);
    if (update_history_button(app)) return;
    update_skip_button(app);
    if (is_skipping(app)) app.mov_next_chk = app.mov_next_flg = false;
    app.sys->m_IsEnableScriptSkip = is_skipping(app);
    update_wait(app, just_read);
    Bup_skip_reset(app);
}

bool IsScrMsgSelect(GameLib& app) {
    if (app.scr_msg_wait && app.next_key_wait_off) {  // the page turns automatically
        app.scr_msg_put_cnt = app.scr_msg_cnt_max;
        return true;
    }
    if (is_skipping(app)) return !are_moves_running(app);
    // A page without text turns when its transition has ended, unless that also waits for a key.
    if (app.msg_null_flg) return app.efe_draw_flg & kEffectEnded && !app.efe_draw_key_wait;
    if (app.mov_next_flg || app.msgSendWait) return false;
    const bool is_released = !Input_GetButton(app, Button::confirm);
    if (is_released) app.sys->is_start_press_held = false;
    const bool is_treasure_button_pressed =
        app.scr_tbox_msg_flg &&
        (app.SyousaiSel || IsButtonDownSoftKey(app, soft_key::advance_text));
    return is_turn_key_pressed(app) || is_treasure_button_pressed;
}

void txt_spd_chg(GameLib& app) {
    const int speed = get(app, saved::option_text_speed);
    // in twentieths of a letter per frame
    if (speed == kSlowText) app.scr_msg_cnt_add = 5;
    if (speed == kNormalText) app.scr_msg_cnt_add = 10;
}

void show_message_window(GameLib& app, bool visible) {
    set(app, saved::message_window_visible, visible);
}
bool is_message_window_visible(const GameLib& app) {
    return get(app, saved::message_window_visible) == 1;
}

void close_name_window(GameLib& app) {
    app.name_kao_set_flg = 0;
    app.name_win_cod = app.name_win_cod_old = kNoSpeaker;
}

void suppress_rendering(GameLib& app, int frames) {
    app.not_flip_cnt = static_cast<std::int16_t>(std::max<int>(app.not_flip_cnt, frames));
}

}  // namespace seirinki
