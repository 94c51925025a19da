/*
 * Carries out the command in `wk.gui_command`, either a warp or a departure from the menu. Each
 * call of `GuiCommandProc` does one step, and the step itself stores the command that follows: a
 * warp goes from `GUICOM_MAPWORP_INI` through `EXEC` and `END` to `GUICOM_NONE`. The values in
 * `gui_command_param` must last until the fade is over, because they are used only then.
 */
#include "core/screen_commands.h"

#include "activities/warps.h"
#include "core/menu_frame.h"
#include "core/phases.h"
#include "field/actors/map_change.h"
#include "field/map/map_names.h"
#include "platform/adverts.h"
#include "platform/sound.h"
#include "render/requests.h"
#include "runtime/log.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;

/// Advances the transition by one frame, above all screens. Returns true once it covers them.
bool update_fade_out(GameLib& app) {
    constexpr int kTopLayer = 11;
    constexpr bool kForceFlush = true;
    // Advancing comes before the test, so the call that finds the transition finished draws
    // nothing and lets the caller go on at once.
    disp_efe_ctrl(app);
    if (!is_transition_running(app)) return true;
    g2d_req_init(app, 1, kTopLayer);
    efe_draw(app);
    req_flush(app, kForceFlush, 0);
    return false;
}

void begin_warp(GameLib& app) {
    constexpr int kFrames = 20;
    efe_set(app, kIrisClose, kFrames, kScreenCentre, kScreenCentre);
    app.sftKeyChg = 0;
    XdGUI::Driver::DisableFrameInteractable(app, true);
    app.sys->wk.gui_command = GCOM::GUICOM_MAPWORP_EXEC;
}

void warp_to(GameLib& app, WarpTarget kind, int destination) {
    switch (kind) {
        case WarpTarget::place:
            return warp_to_place(app, destination);
        case WarpTarget::client:
            return warp_to_client(app, destination);
        case WarpTarget::cabin:
            // The same command leads both ways, depending on where the party is, and ignores
            // `destination`.
            return is_in_cabin(app) ? leave_cabin(app) : enter_cabin(app);
    }
}

void run_warp(GameLib& app) {
    constexpr int kWarpSound = 38, kFadeSpeed = 8;
    // Returns here in every frame of the fade. What follows runs once, because the command then
    // moves on to `GUICOM_MAPWORP_END`.
    if (!update_fade_out(app)) return;
    Wk& wk = app.sys->wk;
    wk.gui_command = GCOM::GUICOM_MAPWORP_END;
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIEnd(app);
    return_to_field(app);
    snd_req_sub(app, kWarpSound, kChannelEffect);
    const int destination = wk.gui_command_param[0];
    const auto kind = static_cast<WarpTarget>(wk.gui_command_param[1]);
    warp_to(app, kind, destination);
    prepare_map_change(app);
    app.gamPha = kPhaseMapChange;
}

void end_warp(GameLib& app) {
    // The command stays at `GUICOM_MAPWORP_END` while a transition runs, so the map name is reset
    // only after it.
    if (is_transition_running(app)) return;
    MapNameReset(app);
    app.sys->wk.gui_command = GCOM::GUICOM_NONE;
}

void start_return_fade(GameLib& app) {
    constexpr int kFrames = 10;
    efe_set(app, kFadeOut, kFrames);
    app.sftKeyChg = 0;
    Bridge::BackBtn::End(app);
    app.sys->wk.gui_command = GCOM::GUICOM_TITLE_RET_EXEC;
}

/// Leaves the menu for `phase`: the title, or a repeat of the staff roll.
void leave_menu_for(GameLib& app, int phase) {
    if (!update_fade_out(app)) return;
    // Saves before `gamPha` changes, so the phase is still the one in which the menu was open.
    autosave_in_menu(app);
    app.sys->wk.gui_command = GCOM::GUICOM_NONE;
    app.gamPha = phase;
    // Only the repeat of the staff roll closes the interface and returns to the field here.
    if (phase == kPhaseTitleSetUp) {
        RequestShowGameAds(app, TypeGameAds::TitleRet);
    } else {
        Bridge::XdGUIEnd(app);
        return_to_field(app);
    }
}

}  // namespace

// Call at most once per frame, because the steps that fade advance the transition with each call.
void GuiCommandProc(GameLib& app) {
    switch (app.sys->wk.gui_command) {
        case GCOM::GUICOM_MAPWORP_INI:
            return begin_warp(app);
        case GCOM::GUICOM_MAPWORP_EXEC:
            return run_warp(app);
        case GCOM::GUICOM_MAPWORP_END:
            return end_warp(app);
        case GCOM::GUICOM_TITLE_RET:
            return start_return_fade(app);
        case GCOM::GUICOM_TITLE_RET_EXEC:
            return leave_menu_for(app, app.sys->wk.gui_command_param[0]);
        case GCOM::GUICOM_SETTING:  // nothing to do, because the pad settings have their own screen
        case GCOM::GUICOM_NONE:
            return;
    }
}

}  // namespace seirinki
