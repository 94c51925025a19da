#include "core/engine_pass.h"

#include <algorithm>
#include <utility>

#include "core/host_state.h"
#include "core/phases.h"
#include "core/quit_dialog.h"
#include "effects/bloom.h"
#include "effects/requests.h"
#include "field/actors/press_buffer.h"
#include "input/buttons.h"
#include "input/devices.h"
#include "input/frame.h"
#include "input/gamepad.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/backdrop.h"
#include "menu/notices.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/sound.h"
#include "render/layers.h"
#include "render/requests.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "state/window_flags.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/screens/activities/device_windows.h"

namespace seirinki {
namespace {

/// After a pause, excludes its duration from the play time and clears the keys that were pressed.
void finish_pause(GameLib& app) {
    if (!app.startGameTime || !app.suspendTime) return;
    app.startGameTime += std::max<std::int64_t>(0, currentTimeMillis(app) - app.suspendTime);
    app.suspendTime = 0;
    clearKeyData(app);
}

/// Runs the current phase, which draws the frame.
void run_and_paint(GameLib& app) {
    app.menuBackDrawFlg = false;
    kakin_point_add_ctrl(app);
    paint_sub(app);
}

void run_frame(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.camResetCount) {
        cameraReset(app);
        --sys.camResetCount;
    }
    finish_pause(app);
    if (app.game_end_flg >= kQuitOpening) {
        draw_end_dialog(app);
        return;
    }
    if (!app._init_flg) return;
    if (!app.dialogFlg && app.draw_gage_flg) {
        draw_gage(app, app.draw_gage_len);
    } else {
        run_and_paint(app);
    }
    if (app.game_end_flg == kQuitRequested) {
        constexpr int kShadeAlpha = 229;
        back_mesh_draw(app, kShadeAlpha);
        MapBloomOff(app);
        app.game_end_flg = kQuitOpening;
    }
}

/// Ignores presses on the map while a menu, a dialog or the like covers it. Players often press
/// again after closing a window. That extra press must not start a walk, talk to a character or
/// change the leader.
void block_map_presses(GameLib& app) {
    if (!is_map_covered(app)) return;
    if (app.sys->touch_start().is_set()) ignore_taps_after_reading(app);
    // A menu isn't closed with the confirm key. So if this key is pressed right after a menu has
    // closed, the player wants to do something on the map, such as talk to someone.
    if (app.mnuFlg) return;
    const bool pressed =
        Input_GetButtonDown(app, Button::confirm) || Input_GetButtonDown(app, Button::cancel);
    if (pressed) ignore_confirm_key(app);
}

/// Makes the menu key work in the next frame in three cases:
/// - the party can move
/// - the left soft key leads back
/// - the field's on-screen keys are hidden
void update_menu_key(GameLib& app) {
    SHARED_DATA& shared = app.sys->shared_data;
    const bool can_walk = app.gamPha == kPhaseField && !app.scr_msg_wait;
    if (shared.key_spr_not_draw || app.menu_return[0] == 1 || can_walk)
        shared.menuKeyChk = kSoftKey1;
}

/// If a window requests it, makes a tap anywhere below the top bar count as the confirm key.
void update_window_keys(GameLib& app) {
    constexpr int kBarHeight = 64;
    const gameSystem& sys = *app.sys;
    SHARED_DATA& shared = app.sys->shared_data;
    if (shared.sys_window_flg & window_flag::tap_anywhere && !shared.key_spr_not_draw) {
        sys_key_req(app, KEY_DIR_SELECT, -sys.screen_ofx, kBarHeight - sys.screen_ofy,
                    sys.screen_width, sys.screen_height - kBarHeight);
    }
    shared.sys_window_flg &= ~window_flag::cleared_every_pass;
}

/// Prepares the game in the first passes. All later passes update the keys.
void run_game_mode(GameLib& app) {
    enum { kNotStarted, kFirstPass, kLastHiddenPass = 3, kStarted };
    int& mode = app.sys->gameWork.gameMode;
    switch (mode) {
        case kNotStarted:
            app.sys->shared_data.sys_window_flg = window_flag::field_covered;
            notify_ctrl_init(app);
            mode = kFirstPass;
            return;
        case kFirstPass:
            mode = kLastHiddenPass;
            return;
        case kLastHiddenPass:
            if (!app.not_flip_cnt_w) app.not_flip_cnt = 2;
            mode = kStarted;
            return;
        default:
            xplay_ctrl(app);
            update_menu_key(app);
            update_window_keys(app);
    }
}

/// Handles requests for star stones, and runs the window that shows pages of text, such as the
/// terms of use. Returns true while this window is open. It is drawn below the screens of the game,
/// so these are hidden meanwhile.
bool update_device_window(GameLib& app) {
    const bool open = device_ctrl(app);
    bool& hidden = XdGUI::Driver::state(app).isXdCameraOff;
    if (open != hidden) XdGUI::Driver::SetEnabled(app, !open);
    hidden = open;
    return open;
}

/// Draws the notices above everything else. In a battle they appear in place of the turn order.
void update_notices(GameLib& app) {
    const NoticeQueue& notices = app.sys->notices;
    if (notices.step == NoticeQueue::Step::idle && notices.waiting.empty()) return;
    draw_above_screens(app, [&app] { notify_ctrl(app); });
}

}  // namespace

bool is_map_covered(GameLib& app) {
    const bool is_loading = app.gamPha == kPhaseMapChange || app.gamPha == kPhaseMapLoad;
    return app.mnuFlg || app.dialogFlg || app.game_end_flg >= kQuitOpening ||
           XdGUI::Bridge::IsActive(app) || (app.gamPha != kPhaseField && !is_loading);
}

void game_exec(GameLib& app, float seconds) {
    gameSystem& sys = *app.sys;
    bgm_req_ctrl(app);
    SndDrv::snd_drv_ctrl(app);
    const bool is_repeated_pass = sys.not_render_flg != 0, can_walk = !is_map_covered(app);
    update_input(app, seconds, is_repeated_pass, can_walk);
    const bool has_new_touch_position = std::exchange(sys.has_new_touch_position, false);
    if (has_new_touch_position && get(app, saved::option_tap_effect))
        make_particle(app, sys.last_tap_x, sys.last_tap_y);
    UpdateGameAds(app, GKEY::GetKeyDown(app, rt::Key::escape));

    block_map_presses(app);
    begin_key_registration(app);
    if (!update_device_window(app)) run_frame(app);
    vib_ctrl(app);
    run_game_mode(app);
    update_notices(app);
    ctrlNotifySaveNow(app, seconds);
    update_stone_thanks(app);
    sys.shared_data.key_deg = -1;
    end_key_registration(app);
    if (sys.plyKeepSeTime) --sys.plyKeepSeTime;
}

}  // namespace seirinki
