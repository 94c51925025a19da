#include "input/frame.h"

#include "input/cursor.h"
#include "input/devices.h"
#include "input/drag.h"
#include "input/keys.h"
#include "input/masks.h"
#include "input/touches.h"
#include "platform/adverts.h"
#include "state/game_system.h"

namespace seirinki {

void input_before_drawing(GameLib& app, float seconds, bool repeated_pass, bool walks) {
    // Always call both, because `InputControl` reports the end of a touch only once and
    // `onTouchEvent` has to see it.
    if (!repeated_pass) {
        GKEY::InputControl(app);
        onTouchEvent(app, walks);
    }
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

void input_drawing_starts(GameLib& app) {
    sys_key_frame_start(app);
    drag_area_reset(app);
}

void input_after_drawing(GameLib& app) {
    int& keep = app.sys->shared_data.key_off_stop_cnt;
    if (keep > 0) {
        --keep;
    } else {
        sys_key_frame_end(app);
    }
    sys_key_ctrl_end(app);
    drag_area_clr(app);
}

}  // namespace seirinki
