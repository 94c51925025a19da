#include "core/frame_start.h"

#include <algorithm>

#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "input/touches.h"
#include "script/portraits.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Called while no message window is open. Resets portraits and pauses, so that the next window
/// doesn't start with those of the last one.
void reset_message_window(GameLib& app) {
    constexpr int kKeepPortraits = 2, kPauseFrames = 5;
    gameSystem& sys = *app.sys;
    if (!app.not_flip_cnt && !app.not_flip_cnt_w) app.msg_draw_wait = kPauseFrames;
    if (sys.msg_bust_clr_flg && sys.msg_bust_clr_flg != kKeepPortraits && !app.bup_not_clr) {
        clearUpdateBustupPosition(app);
        bup_set(app, kNoPortrait, kAllPositions);
        sys.msg_bust_clr_flg = 0;
    }
    sys.msg_skip_wait = get(app, saved::is_skipping_text) ? 0 : kPauseFrames;
}

}  // namespace

void update_pause_counters(GameLib& app) {
    gameSystem& sys = *app.sys;
    for (int* counter : {&sys.m_ViewMoveCnt, &sys.move_chr_chk_wait}) {
        *counter = std::max(0, *counter - 1);
    }
    if (sys.msg_touch_clear > 0) {
        --sys.msg_touch_clear;
        key_buf_clear(app);
    }
    // 0 = the message was drawn in this pass, 1 = in the previous one, -1 = it wasn't drawn lately
    sys.msg_show_not_flg = sys.msg_show_not_flg == 0 ? 1 : -1;
    if (app.msg_draw_wait > 0) --app.msg_draw_wait;
    if (sys.msg_show_flg > 0) {
        --sys.msg_show_flg;
    } else {
        reset_message_window(app);
    }
}

void reset_touch_route(GameLib& app) {
    gameSystem& sys = *app.sys;
    app.key_pad_chg_draw = 0;
    if (app.pad_chg_wait) {
        --app.pad_chg_wait;
    } else if (sys.nowTapMoveCancelArea) {
        sys.nowTapMoveCancelArea = sys.tracked_position[sys.steering_finger].is_set();
    } else {
        return;
    }
    touch_pos_clr(app);
    ply_next_pos_init(app);
}

}  // namespace seirinki
