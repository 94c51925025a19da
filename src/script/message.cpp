#include "script/message.h"

#include <algorithm>
#include <utility>

#include "common/notify.h"
#include "field/actors/move_slots.h"
#include "field/actors/presses.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "say/system.h"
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
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kInstantText = 2;
constexpr Place skipping_explained = place::save_byte(6507);

bool skipping(const GameLib& app) { return get(app, place::skip_text); }
bool moves_run(const GameLib& app) { return ways_to_wait_for(app); }
bool page_complete(const GameLib& app) { return app.scr_msg_put_cnt >= app.scr_msg_cnt_max; }

/// Explains skipping to the player when the skip button is used for the first time, because the
/// button's label doesn't say enough.
void explain_skipping(GameLib& app) {
    if (get(app, skipping_explained)) return;
    set(app, skipping_explained, 1);
    notify_req(app, say::talk_is_skipped, say::how_to_stop_skipping, false);
    notify_req(app, say::skipped_words, say::stay_in_log, false);
}

/// Shows the skip button and handles presses on it.
void serve_skip_button(GameLib& app) {
    app.scr_msg_skip_disp_flg = 0;
    if (!scr_skip_chk(app)) return;
    if (app.scr_msg_skip_disp_wait) {
        --app.scr_msg_skip_disp_wait;
        return;
    }
    app.scr_msg_skip_disp_flg = 1;
    // The back key ends skipping but doesn't start it. Otherwise a player who only wants to go back
    // would miss a scene.
    const bool back = app.joyOldOffTrg & kCancel && skipping(app);
    const bool tapped = app.joyOffTrg & kCancel;
    const bool pressed = tapped || back || IsButtonDownSoftKey(app, soft_key::skip_text);
    if (!pressed || app.scr_msg_skip_key_wait) return;
    snd_req_sub(app, sound::confirm, skipping(app) ? kChannelEffect : kChannelEffect2);
    set(app, place::skip_text, !skipping(app));
    if (skipping(app)) explain_skipping(app);
    app.scr_msg_skip_key_wait = 15;
}

/// Opens the history if its button was pressed. Returns whether it has opened; in that case the
/// message does nothing else in this frame.
bool serve_history_button(GameLib& app) {
    const bool pressed = app.joyTrg & kSoft2 || Input_GetButtonDown(app, Button::left_shoulder);
    if (!pressed || !history_allowed(app)) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.genFlgKeep = static_cast<std::int8_t>(app.genFlg);
    app.itemIdxKeepFlag = true;
    rireki_init(app);
    return true;
}

/// Runs a transition for one frame. Returns true while the message has to wait for it.
bool effect_holds(GameLib& app) {
    if (!app.efe_draw_flg) return false;
    if (app.efe_draw_flg & kEffectEnded) {
        app.efe_draw_flg = 0;
        return true;
    }
    disp_efe_ctrl(app);
    return true;
}

bool effects_are_locked(const GameLib& app) {
    return app.tefe_lock_cnt < app.sys->requestEfectCounter;
}

/// Handles the next pause of the page: no new letters appear until its frames have passed. A page
/// with a pause at its end turns automatically.
void take_pause(GameLib& app) {
    auto& pause = app.page_pauses.front();
    if (app.scr_msg_put_cnt < pause.at || --pause.frames > 0) return;
    if (page_complete(app)) app.next_key_wait_off = true;
    app.page_pauses.erase(app.page_pauses.begin());
}

/// Shows the next letters of the page, or all of them at once, for example while text is skipped.
void reveal(GameLib& app) {
    if (app.not_flip_cnt) return;
    const bool at_once = skipping(app) || app.next_key_wait_off || app.sys->pressed_early ||
                         get(app, place::option_text_speed) == kInstantText;
    const int next = at_once ? app.scr_msg_cnt_max : app.scr_msg_put_cnt + app.scr_msg_cnt_add;
    const bool pauses = !app.page_pauses.empty();
    app.scr_msg_put_cnt = std::min(next, pauses ? app.page_pauses.front().at : app.scr_msg_cnt_max);
    if (pauses) take_pause(app);
}

/// Shows all letters at once. Only a pause at the end of the page remains.
void complete_page(GameLib& app) {
    std::erase_if(app.page_pauses,
                  [&](const auto& pause) { return pause.at < app.scr_msg_cnt_max; });
    app.scr_msg_put_cnt = app.scr_msg_cnt_max;
}

/// Returns the pressed keys that can turn a page. The key press that started the conversation
/// doesn't count, however long the key is held. Otherwise it would skip the first page.
std::int64_t keys_that_turn(GameLib& app) {
    bool& opener = app.sys->opener_held;
    opener = opener && Input_GetButton(app, Button::confirm);
    return opener ? app.joyCnt & app.joyNowTrg : app.joyCnt | app.joyCntPad;
}

/// Moves walking characters to their destinations faster while the confirm key is held.
void hurry_moves(GameLib& app) {
    const int patience = app.sys->MsgChrMoveSkipCnt;
    const bool held = app.joyCnt & kSelect && !(app.joyTrg & kSelect);
    if (!held || app.not_flip_cnt || party_chases(app)) return;
    app.msg_skip_cnt = std::min(app.msg_skip_cnt + 1, patience);
    if (app.msg_skip_cnt > patience - 6) chr_move_finish(app, app.msg_skip_cnt / 3);
}

/// Whether a key press follows the one that turned the last page so soon that it isn't meant for
/// this page. Otherwise players who press twice by habit would never see the second page. If they
/// hold the key the second time, its repeats are ignored for longer.
bool pressed_twice(GameLib& app) {
    constexpr int kDoubleClick = 18, kLetGo = 30;
    if (skipping(app) || app.next_key_wait_off) return false;
    const bool pressed = app.joyNowTrg & kSelect;
    if (app.sysTim - app.sys->page_pressed < (pressed ? kDoubleClick : kLetGo)) return true;
    if (pressed) app.sys->page_pressed = app.sysTim;
    return false;
}

void wait_for_key(GameLib& app, bool just_fed) {
    if (moves_run(app))
        hurry_moves(app);
    else
        app.mov_next_flg = false;
    const bool held = just_fed || transition_runs(app) || effects_are_locked(app);
    if (!held && app.msgSendWait > 0) --app.msgSendWait;
    if (held || !IsScrMsgSelect(app)) {
        if (transition_runs(app)) disp_efe_ctrl(app);
        return reveal(app);
    }
    app.mov_next_flg = false;
    if (app.scr_msg_draw_chk >= 1 && !skipping(app)) {
        app.sys->pressed_early = kNodFrames;
        return;
    }
    if (page_complete(app)) {
        if (pressed_twice(app)) {
            app.sys->pressed_early = kNodFrames;
            return;
        }
        // A page is usually added to the history a few frames after its last letter has appeared.
        // Add it now if the page is turned earlier, because text is skipped or a choice follows.
        const bool logged = app.scr_msg_record && app.scr_msg_draw_chk == 0;
        if (!logged) msg_rireki_set(app);
        refuse_reading_taps(app);
        return next_msg_set(app);
    }
    complete_page(app);
    app.joy_wait = 3;
}

void wait_for_moves(GameLib& app) {
    if (!effect_holds(app) && !effects_are_locked(app)) {
        const bool follow_up = app.move_chr_cnt == 1 && app.move_aft_eve != -1;
        if (!moves_run(app) || follow_up || app.scr_msg_wait_mode || app.mov_next_chk) {
            if (app.mov_next_chk) {
                app.mov_next_chk = false;
                app.mov_next_flg = true;
            }
            next_msg_set(app);
        } else {
            hurry_moves(app);
        }
    }
    cptDraw_clr(app, app.bup_not_clr);
}

/// Handles a page without text: waits for the moves and effects that its commands have started.
void wait_for_commands(GameLib& app) {
    const int mode = app.scr_msg_wait_mode;
    if (!app.page_commands.empty()) return;
    cptDraw_clr(app, app.bup_not_clr);
    app.old_scr_msg_wait = 1;
    scr_msg_clr(app);
    app.scr_msg_wait = kForMoves;
    app.scr_msg_wait_mode = mode;
    mes_chr_make_chk(app);
    if (mode == 0 && !app.bup_not_clr && moves_run(app)) bup_set(app, 0, kAllPlaces);
}

void go_on_elsewhere(GameLib& app) {
    if (std::exchange(app.msg_not_clr_cnt, 0)) {
        scr_msg_clr(app);
        msg_jmp_chk(app);
    } else {
        next_msg_set(app);
    }
    app.scr_msg_wait = kFeeding;
}

/// Continues the message when a feature, such as a shop or a battle, has ended. The feature sets
/// its state to 1 at its end.
void wait_for_feature(GameLib& app) {
    if (get(app, place::feature_state) != 1) return;
    set(app, place::feature_state, 0);
    next_msg_set(app);
    bup_init(app);
    app.sel_idx = app.uin_cnt = app.uin_cnt_max = 0;
    app.cptDrw &= ~kDrawWindow;
}

/// Ends the message without waiting for a key if its last page is empty. Returns whether it has
/// ended.
bool ends_empty(GameLib& app, bool just_fed) {
    if (!just_fed || app.scr_msg_wait != kForKey || app.scr_msg_line || !app.scr_msg[0].empty())
        return false;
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
void uncover_text(GameLib& app) {
    enum { kBlack = 1, kBlackBehind, kWhite, kWhiteBehind };
    const int fill = get(app, place::screen_fill);
    const bool covers = fill == kBlack || fill == kWhite;
    if (covers && !app.msg_null_flg) set(app, place::screen_fill, fill + 1);
}

void request_drawing(GameLib& app) {
    app.cptDrw |= app.msgFlg;
    const bool covered = transition_runs(app) && app.efe_draw_flg <= kBarsClose;
    if (covered && !app.mov_next_flg) app.cptDrw &= ~(kDrawWindow | kDrawPortraits);
}

void run_wait(GameLib& app, bool just_fed) {
    switch (app.scr_msg_wait) {
        case kForKey:
            return wait_for_key(app, just_fed);
        case kForChoice:
            return choice_step(app);
        case kForMoves:
            return wait_for_moves(app);
        case kCommandsOnly:
            return wait_for_commands(app);
        case kForFeature:
            return wait_for_feature(app);
    }
}

/// Reads the message up to its next stop, and runs the commands of a complete page. Returns whether
/// anything was read.
bool begin_page(GameLib& app) {
    const bool just_fed = feed_message(app);
    if (app.scr_msg_wait != kFeeding) scr_msg_code_set(app);
    return just_fed;
}
bool jumps(const GameLib& app) { return app.scr_msg_wait == kForJump && app.page_commands.empty(); }

/// Whether a command has paused the whole message. Also counts down the frames of that pause.
bool pauses(GameLib& app) {
    if (app.scr_msg_wait_time <= 0) return false;
    if (!app.not_flip_cnt && !app.not_flip_cnt_w)
        app.scr_msg_wait_time = skipping(app) ? 0 : app.scr_msg_wait_time - 1;
    serve_skip_button(app);
    serve_history_button(app);
    return true;
}

}  // namespace

bool message_runs(const GameLib& app) {
    return app.scr_msg_idx != -1 || app.scr_msg_wait != kFeeding;
}

void message_step(GameLib& app) {
    if (app.rireki_disp_flg || pauses(app)) return;
    bool just_fed = begin_page(app);
    constexpr int kMostJumps = 20;  // in one frame
    for (int i = 0; i < kMostJumps && jumps(app); ++i) {
        go_on_elsewhere(app);
        just_fed = begin_page(app);
    }
    if (ends_empty(app, just_fed)) return;
    uncover_text(app);
    request_drawing(app);
    if (serve_history_button(app)) return;
    serve_skip_button(app);
    if (skipping(app)) app.mov_next_chk = app.mov_next_flg = false;
    app.sys->m_IsEnableScriptSkip = skipping(app);
    run_wait(app, just_fed);
    Bup_skip_reset(app);
}

bool IsScrMsgSelect(GameLib& app) {
    if (app.scr_msg_wait && app.next_key_wait_off) {
        app.scr_msg_put_cnt = app.scr_msg_cnt_max;
        return true;
    }
    if (skipping(app)) return !moves_run(app);
    if (app.msg_null_flg) return app.efe_draw_flg & kEffectEnded && !app.efe_draw_key_wait;
    if (app.mov_next_flg || app.msgSendWait) return false;
    return keys_that_turn(app) & kSelect ||
           (app.scr_tbox_msg_flg &&
            (app.SyousaiSel || IsButtonDownSoftKey(app, soft_key::read_on)));
}

void txt_spd_chg(GameLib& app) {
    const int speed = get(app, place::option_text_speed);
    if (speed == 0) app.scr_msg_cnt_add = 5;
    if (speed == 1) app.scr_msg_cnt_add = 10;
}

void show_message_window(GameLib& app, bool shown) { set(app, place::message_window_shown, shown); }
bool message_window_shown(const GameLib& app) { return get(app, place::message_window_shown) == 1; }

void close_name_window(GameLib& app) {
    app.name_kao_set_flg = 0;
    app.name_win_cod = app.name_win_cod_old = kNobodySpeaks;
}

void hide_passes(GameLib& app, int passes) {
    app.not_flip_cnt = static_cast<std::int16_t>(std::max<int>(app.not_flip_cnt, passes));
}

}  // namespace seirinki
