/*
 * Turns a press of the back or menu key into trigger bits, a closed menu, a cancelled download or
 * a request to quit. `onKeyEventBack` first drops or diverts presses by counters and battle state,
 * then `hand_over` tests the screen's states from top to bottom and acts on the first match, so
 * the order of its branches is their priority. A press that reaches `hand_over` starts a wait that
 * blocks later ones until `onKeyEventBackWaitCtrl` has counted it down.
 */
#include "input/back_key.h"

#include <utility>

#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kDownloadQuestion = 29;

// Compares the player's two positions, which differ on either axis during a step. Map 0 is exempt,
// so there the quit dialog can open mid-step.
bool walking_between_cells(const GameLib& app) {
    const bool on_world_map = get(app, place::map) == 0;
    const std::size_t player = static_cast<std::size_t>(app.plyIdx);
    return app.gamPha == kPhaseField && !on_world_map &&
           (app.gchr_x[player] != app.gchr_object_x[player] ||
            app.gchr_y[player] != app.gchr_object_y[player]);
}

// In any other state of `game_end_flg`, or while `back_enable_flg` is off, the press has no
// effect.
void quit_dialog(GameLib& app) {
    if (app.game_end_flg == kQuitShown) {
        app.sys->backKeyTrg |= key_bits(KEY_DIR_1);  // its left button: stay in the game
    } else if (app.game_end_flg == kNotQuitting && app.sys->back_enable_flg &&
               !walking_between_cells(app)) {
        app.game_end_flg = kQuitRequested;
        app.joy_wait = 3;
        app.not_flip_cnt = 1;
    }
}

void close_menu(GameLib& app, bool& open, std::uint8_t& animation) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    open = false;
    animation = 10;
}

/// The first thing on the screen that knows what to do with the back key gets it.
void hand_over(GameLib& app, BackFrom from) {
    gameSystem& sys = *app.sys;
    std::int64_t& trigger = sys.backKeyTrg;
    const bool keyboard = from == BackFrom::keyboard;

    if (app.menu_return[0] == 1) {
        trigger |= kSoft1;
    } else if (app.menu_return[1] == 1) {
        trigger |= kSoft2;
    } else if (app.menu_open_flg) {
        close_menu(app, app.menu_open_flg, app.menu_open_anime);
    } else if (app.gmenu_open_flg) {
        close_menu(app, app.gmenu_open_flg, app.gmenu_open_anime);
    } else if (app.dialogFlg) {
        trigger |= kSelect;
    } else if (app.battle_end_flg && app.gamPha == kPhaseGameOver) {
        trigger |= kSelect;
        sys.wk.menu_soft_key_button = true;
    } else if (app.battle_end_flg) {
        trigger |= app.selView == 1 ? kSoft1 : kSelect;
    } else if (keyboard && app.c_menu_return[1] == 12) {
        trigger |= kSoft2;
    } else if (sys.wk.menu_soft_key_draw_onetime) {
        trigger |= kSoft1;
    } else if (!keyboard) {
        // A gamepad press ends here, so only the keyboard can cancel a download, clear the load
        // error or open the quit dialog. The caller still starts its wait.
        return;
    } else if (app.gamPha == kPhaseDownload && app.gamMod != kDownloadQuestion) {
        sys.dataDownLoadCancel = true;
    } else if (app.titleDataLoadErr) {
        app.titleDataLoadErr = false;
    } else if (app.battle_flg && app.btl_auto_flg) {
        trigger |= kSoft1;
    } else {
        quit_dialog(app);
    }
}

}  // namespace

void onKeyEventBack(GameLib& app, BackFrom from) {
    gameSystem& sys = *app.sys;
    // Each unit swallows one press, even one that the wait below would have dropped.
    if (sys.not_back_cnt > 0) {
        --sys.not_back_cnt;
        return;
    }
    if (sys.key_event_back_wait > 0) return;
    // `IsButtonDownSoftKey` reads this flag as a request to stop the auto battle. No wait starts
    // on this path.
    if (app.btl_auto_flg_keep && app.battle_flg) {
        sys.sys_key_back_button = true;
        return;
    }
    hand_over(app, from);
    sys.backKeyPadFlg = true;
    sys.key_event_back_wait = 15;
}

void onKeyEventMenu(GameLib& app) {
    // Taking the bits clears them, so a second press sends nothing until `menuKeyChk` is filled
    // again.
    app.sys->menuKeyTrg |= std::exchange(app.sys->shared_data.menuKeyChk, 0);
}

void onKeyEventBackWaitCtrl(GameLib& app) {
    if (app.sys->key_event_back_wait > 0) --app.sys->key_event_back_wait;
}

}  // namespace seirinki
