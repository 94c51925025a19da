#include "core/menu_frame.h"

#include "core/feature_requests.h"
#include "core/field_frame.h"
#include "core/host_state.h"
#include "core/phases.h"
#include "effects/bloom.h"
#include "field/actors/autosave.h"
#include "field/actors/field_buttons.h"
#include "field/actors/field_menu.h"
#include "input/buttons.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/engine/engine_menus.h"
#include "menu/menu_background.h"
#include "platform/clock.h"
#include "platform/saves.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;

void leave_menu(GameLib& app) {
    return_to_field(app);
    if (!is_scene_running(app)) autosave_on_map(app);
}

void run_screen_over_field(GameLib& app) {
    if (menu_fade_update(app) || Bridge::IsActive(app)) return;
    leave_menu(app);
}

}  // namespace

void return_to_field(GameLib& app) {
    app.mnuFlg = 0;
    app.back_fade_flg = 0;
    app.sys->shared_data.key_spr_not_draw = 0;
    set(app, saved::field_menu_open, 0);
    // Save soon, so that items that were forged, bought or equipped in the menu aren't lost if the
    // party loses its next battle.
    set(app, saved::autosave_pending, 1);
    app.sftKeyChg = soft_key_label::menu;
    app.joyTrg &= ~kSoftKey1;
    Bridge::BackBtn::End(app);
    TopMenuEnd(app);
    // The time when the menu has closed, not when the key was pressed.
    app.sys->host->closed_at = running_seconds(app);
}

void autosave_in_menu(GameLib& app) {
    // While a save that was loaded from the menu is starting, the party is still in its old place,
    // which must not be saved.
    const bool is_loading = app.gamPha == kPhaseMapChange || app.gamPha == kPhaseMapLoad;
    const bool in_menu = app.mnuFlg && !is_loading && !is_scene_running(app);
    const bool in_shop = app.gamPha == kPhaseField &&
                         (app.has_greeted_customer || in_thaw_room(app)) &&
                         !get(app, saved::field_menu_locked);
    if (!in_menu && !in_shop) return;
    if (in_shop) end_event(app);
    set(app, saved::field_menu_open, 0);
    game_save(app, now_get_game_time(app), kAutoSlot);
}

void menu_ctrl(GameLib& app) {
    if (app.mnuFlg == kScreenOverField) return run_screen_over_field(app);
    if (app.mnuFlg == kEngineMenuOpen) {
        if (!menu_exec(app)) leave_menu(app);
        return;
    }
    MapBloomOff(app);
    app.sftKeyChg = soft_key_label::back;
    // Counts down to 0 while the menu fades in, and up to 0 while it fades out.
    std::int16_t& fade_time = app.menuBackFadeTime;
    const bool is_fading_in = fade_time > 0, is_fading_out = fade_time < 0;
    if (is_fading_in) --fade_time;
    if (!is_fading_out) return;
    ++fade_time;
    // Presses of the back key are dropped. During the fade-in, they are kept and handled later.
    Bridge::BackBtn::Clear(app);
    if (fade_time == 0) leave_menu(app);
}

void draw_menu_with_background(GameLib& app) {
    if (app.mnuFlg == 0) return;
    const bool over_field = app.mnuFlg == kScreenOverField || app.mnuFlg == kEngineMenuOpen;
    draw_menu_back(app, menu_sky_alpha(over_field ? app.menuFadeTime2 : app.menuBackFadeTime));
    if (app.mnuFlg == kEngineMenuOpen) menu_draw(app);
}

int open_field_menu(GameLib& app) {
    app.gamPha = kPhaseFieldMenuShown;
    app.sftKeyChg = soft_key_label::back;
    app.sftKeyChg2 = 0;
    app.sys->shared_data.key_spr_not_draw = 1;
    paint_scr(app);
    return kNoNextPhase;
}

int run_field_menu(GameLib& app) {
    paint_scr(app);
    draw_menu_with_background(app);
    menu_ctrl(app);
    FieldBtnDraw(app);
    if (!Bridge::IsActive(app) && app.mnuFlg == 0) app.gamPha = app.bk_gamPha;
    return kNoNextPhase;
}

}  // namespace seirinki
