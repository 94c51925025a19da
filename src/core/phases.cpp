/*
 * Runs the whole game for one frame: `paint_sub` reads the keys, lets an open dialog or a pending
 * load hold the game, and then calls the handler of the phase in `gamPha`. A handler switches
 * phases by writing `gamPha` for the next frame, or by returning a phase that has to run in this
 * one. Soft key labels, screen commands and images come after the handlers, so that they show what
 * the phase has just requested. Each early return in `paint_sub` skips all the steps below it.
 */
#include "core/phases.h"

#include <array>
#include <string>

#include "core/battle_phases.h"
#include "core/boot_phases.h"
#include "core/data_check_phases.h"
#include "core/ending.h"
#include "core/external_link_phases.h"
#include "core/field_frame.h"
#include "core/field_phases.h"
#include "core/frame_start.h"
#include "core/host_state.h"
#include "core/list_cursor.h"
#include "core/menu_frame.h"
#include "core/milestone_sharing.h"
#include "core/screen_commands.h"
#include "core/system_dialog.h"
#include "core/title_menus.h"
#include "core/title_phases.h"
#include "data/texts/interface.h"
#include "input/key_masks.h"
#include "menu/soft_keys.h"
#include "menu/walk_mode.h"
#include "party/equipped_gear.h"
#include "render/event_patterns.h"
#include "render/images.h"
#include "render/shapes.h"
#include "render/tweened_images.h"
#include "runtime/log.h"
#include "state/game_system.h"
#include "state/window_flags.h"
#include "ui/framework/common.h"

namespace seirinki {
namespace {

using Handler = int (*)(GameLib&);

/// Returns to the title from a phase without a handler, which would freeze the game.
int unknown_phase(GameLib& app) {
    // The title is set up in the next frame: `kNoNextPhase` ends the loop in `run_phase`, which
    // then starts from the new `gamPha`.
    rt::log_once("the game has no phase " + std::to_string(app.gamPha) +
                 ", so the game returns to the title screen");
    app.gamPha = kPhaseTitleSetUp;
    return kNoNextPhase;
}

// Built at compile time and indexed by phase. An entry that isn't set stays null and leads to
// `unknown_phase`, so a new phase needs its line here.
constexpr std::array<Handler, kPhaseCount> kHandlers = [] {
    std::array<Handler, kPhaseCount> table{};
    table[kPhaseBoot] = boot;
    table[kPhaseVersion] = init_version_texts;
    table[kPhaseTitleEntry] = enter_title;
    table[kPhaseLogoHold] = run_white_hold;
    table[kPhaseTitleSetUp] = init_title;
    table[kPhaseTitleReturn] = reset_title_menu;
    table[kPhaseTitle] = run_title;
    table[kPhaseLogo] = show_logo;
    table[kPhaseDownloadSetUp] = start_data_check;
    table[kPhaseDownload] = run_data_check;
    table[kPhaseAgreementEntry] = open_agreement;
    table[kPhaseAgreement] = run_agreement;
    table[kPhaseHelp] = table[kPhaseOptions] = table[kPhaseLoad] = open_title_menu;
    table[kPhaseHelpShown] = table[kPhaseOptionsShown] = table[kPhaseLoadShown] = run_title_menu;
    table[kPhaseReview] = open_review_question;
    table[kPhaseReviewShown] = run_review_question;
    table[kPhaseSharing] = share_post_ctrl;
    table[kPhaseWebPage] = table[kPhaseOpenWebPage] = open_web_page;
    table[kPhaseSupportMail] = table[kPhaseOpenSupportMail] = open_support_mail;
    table[kPhaseNewGame] = run_new_game_settings;
    table[kPhaseMapChange] = start_map_load;
    table[kPhaseMapLoad] = run_map_load;
    table[kPhaseField] = run_field;
    table[kPhaseBattleStart] = start_battle;
    table[kPhaseFieldMenu] = open_field_menu;
    table[kPhaseFieldMenuShown] = run_field_menu;
    table[kPhaseBattleRetry] = prepare_battle;
    table[kPhaseBattleScene] = load_battlefield;
    table[kPhaseBattleData] = init_battle_data;
    table[kPhasePartyModels] = init_party_models;
    table[kPhasePartyBattlers] = create_party_battlers;
    table[kPhaseEnemies] = create_enemies;
    table[kPhaseFirstTurn] = prepare_first_turn;
    table[kPhaseBattle] = run_battle;
    table[kPhaseGameOverEntry] = open_game_over;
    table[kPhaseGameOver] = run_game_over;
    table[kPhaseBattleEnd] = start_battle_end;
    table[kPhaseBattleExit] = run_battle_end;
    table[kPhaseFieldReturn] = resume_field;
    table[kPhaseStaffRoll] = run_staff_roll;
    table[kPhaseStaffRollReplay] = replay_staff_roll;
    table[kPhaseClearNoticeEntry] = enter_clear_notice;
    table[kPhaseClearNotice] = run_clear_notice;
    table[kPhaseClearData] = open_clear_save_screen;
    table[kPhaseClearDataShown] = save_and_return_to_title;
    table[kPhaseBlackHold] = start_black_hold;
    table[kPhaseBlackHolding] = run_black_hold;
    return table;
}();

/// Loads images that many phases need. Returns true while the current phase has to wait for them.
bool load_resources(GameLib& app) {
    constexpr int kAtStart = 1, kMapLoadRequested = 1;
    if (!app.get_res_mode) return false;
    int& window_flags = app.sys->shared_data.sys_window_flg;
    window_flags = window_flag::field_covered;
    if (app.get_res_mode == kAtStart) {
        char_font_set(app, kMainSheet);
    } else {
        fill_between_maps(app);
        // Leaves `get_res_mode` and the covered flag set, so the next frame comes back here until
        // the map load is no longer just requested.
        if (app.sys->host_load_pha == kMapLoadRequested) return true;
    }
    window_flags = 0;
    app.get_res_mode = 0;
    // The frame in which loading finishes is also skipped; the phase runs again in the next one.
    return true;
}

/// Gives a soft key the label that a phase has requested, if any.
void update_soft_key(GameLib& app, int side, int& requested, int& displayed) {
    // -1 means no request. A number outside the table is dropped, and a label that is already
    // displayed isn't sent again. The test for negative numbers must come before the comparison
    // with the unsigned size, in which they would count as huge.
    if (requested == -1) return;
    if (requested != displayed && requested >= 0 && requested < GDAT::sftKeyTbl.size()) {
        _setSoftLabel(app, side, GDAT::sftKeyTbl[requested], requested);
        displayed = requested;
    }
    requested = -1;
}

// The two clocks stop independently, `sysTim` by `not_flip_cnt` and `mapTim` by `menuBackDrawFlg`.
// The cursor's movement follows the running time and goes on regardless.
void update_clocks(GameLib& app) {
    if (!app.not_flip_cnt) ++app.sysTim;
    if (!app.menuBackDrawFlg) ++app.mapTim;
    app.curMov =
        XdGUI::Common::BezieCursorMoveGet(XdGUI::Common::kArrowTravel, running_seconds(app));
}

/// Runs the handler of the current phase, and of any phases that follow in the same frame. Returns
/// false if a handler has ended the frame (`kEndFrame`).
bool run_phase(GameLib& app) {
    // An override replaces the handlers, but the rest of the frame still runs.
    if (const auto& phase_override = app.sys->host->phase_override) {
        phase_override();
        return true;
    }
    clean_up_abandoned_battle(app);
    for (int phase = app.gamPha; phase >= 0 && phase < kPhaseCount;) {
        ++app.sys->host->phase_run_counts[phase];
        const Handler handler = kHandlers[phase];
        // The loop continues with the returned value, not with `gamPha`. `share_post_ctrl`, for
        // example, sets `gamPha` to the field and returns `kNoNextPhase`, so the field first runs
        // in the next frame.
        phase = handler ? handler(app) : unknown_phase(app);
        if (phase == kEndFrame) return false;
    }
    return true;
}

}  // namespace

void paint_sub(GameLib& app) {
    update_pause_counters(app);
    // The first call only sets the flag; the game's frames start with the second.
    if (!app.init_flg) {
        app.init_flg = 1;
        return;
    }
    constexpr int kDefaultFontSize = 18, kDialogOpeningFrames = 5;
    gameSystem& sys = *app.sys;
    sys.font_size = sys.old_font_size = kDefaultFontSize;
    // Must come before the dialog and the phases, which both react to this frame's presses.
    key_proc(app);
    // The counterpart, `ijyou_soubi_chk`, follows after the phase has run, so the two enclose
    // whatever the phase does to the equipment.
    if (app.keep_data_chk_start) chr_soubi_keep(app);
    sys.zoom_normal_flg = 0;
    if (app.dialogAniTime < kDialogOpeningFrames) ++app.dialogAniTime;
    // An open dialog pauses the game, unless it is drawn over the running game below.
    if (!sys.dialog_draw_out && drawDialog(app)) return;
    if (load_resources(app)) return;
    update_clocks(app);
    reset_touch_route(app);
    // Has to come before `run_phase`: when it opens the question, `gamPha` changes and the
    // question runs in this frame in place of the field.
    share_post_req(app);
    if (!run_phase(app)) return;

    SoftKeyDraw(app);
    GuiCommandProc(app);
    pad_chg_chk(app);
    if (app.efe_end_next_pha == -1) app.efe_end_next_pha = 0;
    constexpr int kLeft = 0, kRight = 1;
    update_soft_key(app, kLeft, app.sftKeyChg, app.sftKeyNum);
    update_soft_key(app, kRight, app.sftKeyChg2, app.sftKeyNum2);
    if (app.keep_data_chk_start) ijyou_soubi_chk(app);
    // Reads `gamPha` again because a handler may have changed it; what counts is the phase that
    // comes next.
    if (app.gamPha != kPhaseBattle) {
        execImgCtrl(app);
        EvePtnCtrl::Update(app);
    }
    if (sys.dialog_draw_out && app.dialogFlg) drawDialog(app);
    // Dropped as soon as no dialog is open, so that the next dialog pauses the game unless it asks
    // to be drawn over it.
    if (!app.dialogFlg) sys.dialog_draw_out = 0;
}

}  // namespace seirinki
