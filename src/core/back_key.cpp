#include "core/back_key.h"

#include <algorithm>

#include "core/data_check_phases.h"
#include "core/ending.h"
#include "core/host_state.h"
#include "core/quit_dialog.h"
#include "input/cursor.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/adverts.h"
#include "platform/device_services.h"
#include "platform/sound.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

/// Whether the player is walking to the next cell (`gchr_object_x`, `gchr_object_y`).
bool is_between_cells(const GameLib& app) {
    const bool on_world_map = get(app, saved::map) == 0;
    const auto player = app.plyIdx;
    return app.gamPha == kPhaseField && !on_world_map &&
           (app.gchr_x[player] != app.gchr_object_x[player] ||
            app.gchr_y[player] != app.gchr_object_y[player]);
}

/// Asks whether to leave the game, but not right after the back key has closed something: players
/// who close several windows in a row often press the key once too often and don't want to leave.
void open_quit_dialog_debounced(GameLib& app) {
    constexpr double kDebounceSeconds = 1, kExtensionSeconds = 0.5;
    const double now = running_seconds(app);
    double& closed_at = app.sys->host->closed_at;
    if (now - closed_at < kDebounceSeconds) {
        closed_at = std::max(closed_at, now - kDebounceSeconds + kExtensionSeconds);
        return;
    }
    app.sys->gpad_btn_on_cnt = kButtonsInUse;  // opened with a key: show the cursor
    open_quit_dialog(app);
}

void toggle_quit_dialog(GameLib& app) {
    if (app.game_end_flg == kQuitDialogOpen) {
        app.sys->backKeyTrg |= key_bits(KEY_DIR_1);  // the question's left button: stay in the game
    } else if (!is_between_cells(app)) {
        open_quit_dialog_debounced(app);
    }
}

void close_menu(GameLib& app, bool& open, std::uint8_t& animation) {
    constexpr std::uint8_t kClosingFrames = 10;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    open = false;
    animation = kClosingFrames;
}

void leave_game_over(GameLib& app) {
    using namespace XdGUI;
    app.sys->wk.menu_soft_key_button = true;
    if (Bridge::IsContainPrefab(app, EPrefab::Btl03_GameOver))
        Bridge::SendCommand(app, ECommand::Back, EPrefab::Btl03_GameOver, 0);
}

/// Returns the key that skips or closes the current message, or 0 if the player may do neither.
/// Also returns 0 in battles, whose lists need the back key, and outside the field, where the state
/// of an interrupted conversation may remain after a return to the title.
std::int64_t message_close_key(const GameLib& app) {
    if (app.battle_flg || app.gamPha != kPhaseField) return 0;
    if (scr_skip_chk(app) && !app.scr_msg_skip_disp_wait) return kCancel;
    if (app.scr_msg_wait != kWaitForChoice) return 0;
    // The choice has an answer that means "back".
    if (app.can_idx != -1) return kSoftKey1;
    return scr_eve_shop_chk(app) || scr_eve_yado_chk(app) || scr_eve_msg_chk(app) ? kSoftKey1 : 0;
}

/// Cancels the automatic battle, the data check at startup, or the question whether to share a
/// success, if one of these is active. Otherwise asks whether to leave the game. Call only for the
/// keyboard's back key, because a gamepad button must not end the game by accident.
void cancel_activity_or_ask_to_quit(GameLib& app) {
    gameSystem& sys = *app.sys;
    const bool is_sharing = app.gamPha == kPhaseSharing;
    const bool is_downloading = is_data_check_running(app);
    if (is_sharing) sys.backKeyTrg |= kSoftKey1;
    if (is_downloading) sys.dataDownLoadCancel = true;

    if (app.battle_flg && app.btl_auto_flg) {
        sys.backKeyTrg |= kSoftKey1;
    } else if (!is_sharing && !is_downloading) {
        toggle_quit_dialog(app);
    }
}

/// Passes the back key to the topmost element on the screen that handles it. The elements are
/// checked from top to bottom.
void dispatch_back_key(GameLib& app, BackSource from) {
    gameSystem& sys = *app.sys;
    std::int64_t& trigger = sys.backKeyTrg;
    constexpr int kIgnoredFrames = 6;
    const bool keyboard = from == BackSource::keyboard;
    const bool left_key_leads_back = app.menu_return[0] == 1,
               right_key_leads_back = app.menu_return[1] == 1;

    if (is_device_window_open(app)) {
        trigger |= kCancel;
        sys.not_back_cnt = kIgnoredFrames;
    } else if (app.game_end_flg == kQuitDialogOpen) {
        // The question covers everything below, including a page that has just opened.
        return toggle_quit_dialog(app);
    } else if (left_key_leads_back) {
        trigger |= kSoftKey1;
    } else if (right_key_leads_back) {
        trigger |= kSoftKey2;
    } else if (app.menu_open_flg) {
        close_menu(app, app.menu_open_flg, app.menu_open_anime);
    } else if (app.dialogFlg || app.titleDataLoadErr) {
        trigger |= kSelect;
    } else if (app.battle_end_flg && app.gamPha == kPhaseGameOver) {
        trigger |= kSelect;
        leave_game_over(app);
    } else if (app.battle_end_flg) {
        const bool shows_item_details = app.selView == 1;
        trigger |= shows_item_details ? kSoftKey1 : kSelect;
    } else if (keyboard && app.c_menu_return[1] == soft_key_label::history) {
        trigger |= kSoftKey2;
    } else if (const std::int64_t key = message_close_key(app)) {
        trigger |= key;
    } else if (sys.wk.menu_soft_key_draw_onetime || is_staff_roll_replay(app) ||
               XdGUI::Bridge::Menu::is_menu_fading_in(app)) {
        trigger |= kSoftKey1;
    } else {
        if (keyboard) cancel_activity_or_ask_to_quit(app);
        return;
    }
    sys.host->closed_at = running_seconds(app);  // the next press must not open the quit dialog
}

}  // namespace

void onKeyEventBack(GameLib& app, BackSource from) {
    constexpr int kFramesBetweenPresses = 15;
    gameSystem& sys = *app.sys;
    if (sys.not_back_cnt > 0) {
        --sys.not_back_cnt;
        return;
    }
    if (sys.key_event_back_wait > 0 || IsShowingGameAds(app)) return;
    if (app.btl_auto_flg_keep && app.battle_flg) {
        sys.sys_key_back_button = true;
        return;
    }
    dispatch_back_key(app, from);
    sys.key_event_back_wait = kFramesBetweenPresses;
}

}  // namespace seirinki
