/*
 * Runs the input steps around the game's logic: `update_input` goes from devices to key masks, and
 * the other two functions enclose the drawing, during which keys and drag areas are registered
 * anew.
 */
#include "input/frame.h"

#include "input/cursor.h"
#include "input/devices.h"
#include "input/drag.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "input/touches.h"
#include "platform/adverts.h"
#include "state/game_system.h"

namespace seirinki {

void update_input(GameLib& app, float seconds, bool is_repeated_pass, bool can_walk) {
    // Don't call one without the other: `InputControl` reports the end of a touch only once, and
    // `onTouchEvent` has to see it.
    if (!is_repeated_pass) {
        GKEY::InputControl(app);
        onTouchEvent(app, can_walk);
    }
    // From here on, the steps also run in repeated passes, with the touches read in the first one.
    app.sys->timeAmplitude += seconds;
    sys_touch_ctrl(app);
    key_ctrl(app);
    if (IsShowingGameAds(app)) {
        clearKeyData(app);
    } else if (app.joy_wait) {
        app.joyCntPad = app.joyPad = 0;
    } else {
        check_dim_key_get(app);
        dim_key_move_ctrl(app);
    }
    if (app.sys->key_event_back_wait > 0) --app.sys->key_event_back_wait;
}

void begin_key_registration(GameLib& app) {
    sys_key_frame_start(app);
    drag_area_reset(app);
}

void end_key_registration(GameLib& app) {
    int& frames_left = app.sys->shared_data.key_off_stop_cnt;
    // With a count of 2, `sys_key_frame_end` is skipped in two calls and runs in the third. Drag
    // areas are cleared regardless.
    if (frames_left > 0) {
        --frames_left;
    } else {
        sys_key_frame_end(app);
    }
    sys_key_ctrl_end(app);
    drag_area_clr(app);
}

}  // namespace seirinki
